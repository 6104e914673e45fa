// What completes a step of the tutorial. Each also has the setting of `TutorialHookBase`. scene_object_finders.h
// describes how a `target` is found.
#pragma once

#include "client/menus/tutorial/scene_object_finders.h"
#include "client/menus/tutorial/tutorial_hook_base.h"

namespace game {

/// Searches in every frame. The name of a path is enough: the thing may come later.
///
///     TutorialHookSceneObjectFound: {target: Popup/Charge}
///     TutorialHookSceneObjectFound: {target: Popup, needsToBeFound: false}
///     TutorialHookSceneObjectFound: {target: {object: Lock}, needsToBeActive: false}
class TutorialHookSceneObjectFound final : public TutorialHookBase {
 public:
  void Describe(Fields& fields) override;

 private:
  bool AttachHook() override { return true; }
  void DetachHook() override { target_.ClearTarget(); }
  void OnFrame() override;

  SceneObjectTarget target_;
  bool needsToBeFound_ = true;
  OptionalValueBool needsToBeActive_;
};

///     TutorialHookUnitsUpgraded: {}
class TutorialHookUnitsUpgraded final : public TutorialHookBase {
 private:
  bool AttachHook() override;
  void DetachHook() override;
};

/// At once: a step that only has to be seen.
///
///     TutorialHookStepActive: {}
class TutorialHookStepActive final : public TutorialHookBase {
 private:
  bool AttachHook() override { return true; }
  void OnLateFrame() override {
    if (IsAttached() && Step()->IsActiveOnscreen()) FireHook();
  }
};

}  // namespace game
