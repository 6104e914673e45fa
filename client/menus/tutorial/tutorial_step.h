// A step of the tutorial as a screen shows it. Below a TutorialLauncher:
//
//     /Open:
//       use: menus/tutorial/hint.yaml
//       TutorialStep: {stepID: keys_open}                     # a step of content/tutorial.yaml
//       TutorialRequirementForgeKeys: {requiredKeyState: Ready, comparisonType: MoreThan}
//       TutorialBehaviourTooltip: {target: Forge, tooltipData: {text: hint_keys_open}}
//       TutorialHookSceneObjectFound: {target: reveal/Cover}
//
// Its requirements, hooks and behaviours may also be on objects below it.
#pragma once

#include <string>

#include "engine/scene/scene_component.h"

namespace game {

class TutorialStep;

/// Has to hold before the step that it belongs to may start.
class ITutorialRequirement {
 public:
  virtual bool IsRequirementMet() = 0;

 protected:
  ~ITutorialRequirement() = default;
};

/// Runs while the step that it belongs to is on the screen. Most derive from `TutorialHookBase`, which waits for
/// something and then completes the step, or from `TutorialBehaviourBase`, which changes the screen meanwhile.
class ITutorialStepActivity {
 public:
  virtual void Activate(TutorialStep& step) = 0;
  /// Also comes without an `Activate` before it, and twice.
  virtual void Deactivate() = 0;

 protected:
  ~ITutorialStepActivity() = default;
};

class TutorialStep final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  const std::string& StepID() const { return stepID_; }
  bool IsActiveOnscreen() const { return isActiveOnscreen_; }

  bool IsRequirementsMet() const;
  void Activate();
  void Deactivate();
  /// The player has done it. This may start other steps, and may destroy the screen with this one.
  void Complete();

 private:
  std::string stepID_;
  bool isActiveOnscreen_ = false;
};

}  // namespace game
