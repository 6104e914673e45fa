#include "simulation/abilities/door_component.h"

#include "simulation/entities/description_writer.h"
#include "simulation/entities/entity.h"
#include "simulation/match/recorder.h"
#include "simulation/math/stored_fixed.h"

namespace game {

Fixed DoorComponent::OpenTime() const {
  return Stored().has_sopentime() ? ToFixed(Stored().sopentime()) : Fixed::SmallNumber;
}

void DoorComponent::Update() {
  const Fixed now = Recorder()->CurrentTime();
  if (createTime_ < 0) {
    createTime_ = now;
    Changed.Raise(this);
  }
  if (now - createTime_ >= OpenTime()) Owner()->Dispose();
}

void DoorComponent::Describe(DescriptionWriter* writer) const {
  writer->AddNumber(ComponentStats::OpenTime, "Components/stat_opentime", OpenTime(), OpenTime(), "0.##",
                    "Components/statunit_time");
}

}  // namespace game
