#pragma once

#include "schemas/abilities.pb.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"
#include "simulation/match/recordable.h"

namespace game {

/// A door that opens after a time, which disposes its entity.
class DoorComponent final : public ComponentOf<DoorComponent, core::DoorComponent>,
                            public IComponentDescription,
                            public IObservable,
                            public IRecordable,
                            public IViewComponent {
 public:
  struct ComponentStats {
    enum : int32_t { OpenTime = 1 };
  };

  /// Negative before the first update.
  Fixed CreateTime() const { return createTime_; }
  Fixed OpenTime() const;

  void Update() override;
  void Describe(DescriptionWriter* writer) const override;

 private:
  void CopyRuntime(const DoorComponent& from) override { createTime_ = from.createTime_; }

  Fixed createTime_ = -1;
};

}  // namespace game
