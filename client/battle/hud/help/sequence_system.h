// A short script that teaches the controls while a battle runs. It starts afresh with each battle.
//
//     /Lesson:
//       SequenceSystem:
//         steps:
//         - {actionBehaviour: Drag, conditionBehaviour: Drag}     # runs the actions, and waits for the conditions
//         - {actionBehaviour: Fight}
//       /Drag:
//         SetActiveSequenceAction: {target: Hint, targetActive: true}
//         DeployUnitSequenceCondition: {entityUID: raiders}
//       /Fight: ...
#pragma once

#include <vector>

#include "client/flow/screen_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

class ISequenceCondition {
 public:
  /// Its step starts. Only what the player does from now on counts.
  virtual void ActivateCondition() {}
  virtual bool CheckCondition() = 0;
  /// False if the condition would hold its step up for the rest of the battle.
  virtual bool CanStillHold() { return true; }

 protected:
  ~ISequenceCondition() = default;
};

struct SequenceStep {
  void Describe(Fields& fields);

  /// Runs the actions on the object itself, in their order, and then activates the conditions.
  void Execute() const;
  /// Whether the next step may start: all conditions hold, apart from those that can't hold any more.
  bool CheckCondition() const;

  bool IsEnabled = true;
  Ref<SceneObject> ActionBehaviour;
  Ref<SceneObject> ConditionBehaviour;
};

/// Below a `HudArmyDisplayer` it starts when the player has cards, and never while tutorials are off. It goes on only
/// while no popup covers the battle. The last step's conditions aren't awaited.
class SequenceSystem final : public SceneComponent, public IInteractivityObserver {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnFrame() override;
  bool IsReadyToStart() const;

  std::vector<SequenceStep> steps_;
  size_t startedSteps_ = 0;
};

}  // namespace game
