#pragma once

#include "client/menus/tutorial/tutorial_step.h"

namespace game {

/// Changes the screen while its step is on it.
///
///     isBehaviourEnabled: true            # the settings that all behaviours have, with their defaults
///     undoBehaviourOnDeactivate: true     # otherwise the change stays
class TutorialBehaviourBase : public SceneComponent, public ITutorialStepActivity {
 public:
  void Describe(Fields& fields) override;

  void Activate(TutorialStep& step) final;
  void Deactivate() final;

 protected:
  const Ref<TutorialStep>& Step() const { return step_; }

  virtual void ExecuteBehaviour() = 0;
  /// Also comes after an `ExecuteBehaviour` that found nothing to change, and without one.
  virtual void UndoBehaviour() {}

 private:
  bool isBehaviourEnabled_ = true;
  bool undoBehaviourOnDeactivate_ = true;
  Ref<TutorialStep> step_;
};

}  // namespace game
