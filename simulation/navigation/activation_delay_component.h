#pragma once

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
  Fixed BeginActivatingTime() const { return recordedTime_; }
  Fixed EndActivatingTime() const { return recordedTime_ + TotalActivationTime(); }

  void Update() override;

 private:
  void CopyRuntime(const ActivationDelayComponent& from) override;

  bool recorded_ = false;
  Fixed recordedTime_;
};

}  // namespace game
