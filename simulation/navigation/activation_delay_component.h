#pragma once

#include <optional>

#include "schemas/navigation.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/recordable.h"

namespace game {

/// Keeps a unit from acting for a while after it entered the match, then removes itself.
class ActivationDelayComponent final : public ComponentOf<ActivationDelayComponent, core::ActivationDelayComponent>,
                                       public IRecordable,
                                       public IViewComponent {
 public:
  Fixed TotalActivationTime() const;
  Fixed BeginActivatingTime() const { return beginTime_; }
  Fixed EndActivatingTime() const { return endTime_ ? *endTime_ : TotalActivationTime(); }

  void Update() override;

 private:
  void CopyRuntime(const ActivationDelayComponent& from) override;

  Fixed beginTime_;
  std::optional<Fixed> endTime_;  // from the first update on; the view's clones have no owner whose level would tell
};

}  // namespace game
