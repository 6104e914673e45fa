#include "simulation/abilities/dynamos.h"

#include "simulation/entities/data_check.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"

namespace game {

void BaseDynamoComponent::Update() {
  elapsedTime_ += Recorder()->FrameDuration() * GetTimeScale(Owner());
  const int32_t tier = std::min(MaxBoostTier(), Fixed::FloorToInt(elapsedTime_ / TimePerBoost()));
  if (tier == boostTier_) return;
  boostTier_ = tier;
  Changed.Raise(this);
}

void BaseDynamoComponent::Reset() {
  elapsedTime_ = 0;
  boostTier_ = 0;
  Changed.Raise(this);
}

void BaseDynamoComponent::CheckTimePerBoost(DataCheck* check,
                                            const google::protobuf::RepeatedPtrField<core::SFixed>& times) {
  const bool arePositive = std::ranges::all_of(times, [](const core::SFixed& time) { return ToFixed(time) > 0; });
  check->Require(!times.empty() && arePositive, "sTimePerBoost", "isn't positive");
}

void BaseDynamoComponent::CopyBase(const BaseDynamoComponent& from) {
  SetLevel(from.Level());
  boostTier_ = from.boostTier_;
  elapsedTime_ = from.elapsedTime_;
}

}  // namespace game
