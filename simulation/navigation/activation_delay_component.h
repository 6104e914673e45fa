#pragma once

#include <optional>

#include "schemas/navigation.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/recordable.h"

namespace game {

/// Stops a unit from acting for a while after it spawns, then removes itself.
class ActivationDelayComponent final : public ComponentOf<ActivationDelayComponent, core::ActivationDelayComponent>,
                                       public IObservable,
                                       public IRecordable,
                                       public IViewComponent {
 public:
  Fixed TotalActivationTime() const;
  /// From its first update on. Only then are the two times those of the match.
  bool HasBegun() const { return endTime_.has_value(); }
  Fixed BeginActivatingTime() const { return beginTime_; }
  Fixed EndActivatingTime() const { return endTime_ ? *endTime_ : TotalActivationTime(); }

  void Update() override;

 private:
  void CopyRuntime(const ActivationDelayComponent& from) override;

  Fixed beginTime_;
  std::optional<Fixed> endTime_;  // set by the first update, as clones have no owner to get the level from
};

}  // namespace game
