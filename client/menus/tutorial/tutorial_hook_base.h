#pragma once

#include "client/menus/tutorial/tutorial_step.h"

namespace game {

/// Waits for something while its step is on the screen, and then completes the step.
///
///     TutorialHookUnitsUpgraded: {isHookEnabled: true}     # the setting that all hooks have, with its default
class TutorialHookBase : public SceneComponent, public ITutorialStepActivity {
 public:
  void Describe(Fields& fields) override;

  void Activate(TutorialStep& step) final;
  void Deactivate() final;

 protected:
  /// Completes the step. Does nothing unless the hook is attached.
  void FireHook();
  bool IsAttached() const { return isAttached_; }
  const Ref<TutorialStep>& Step() const { return step_; }

  /// Starts to wait. Returns false if it can't, as when the target is missing. The hook then does nothing.
  virtual bool AttachHook() = 0;
  /// Ends all that `AttachHook` began, also if what it waited for is gone.
  virtual void DetachHook() {}

  void OnDestroyed() override { Deactivate(); }

 private:
  bool isHookEnabled_ = true;
  bool isAttached_ = false;
  Ref<TutorialStep> step_;
};

}  // namespace game
