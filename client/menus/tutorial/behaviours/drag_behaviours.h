#pragma once

#include <string>

#include "client/menus/tutorial/tutorial_step.h"

namespace game {

class ArmySlotCollectionDisplay;
class ArmySlotDisplay;
class DragHandler;
class Entity;
class LerpBetween;
class UnitLibraryDisplay;

/// Highlights the first unit of the library that fits into a free slot, and lets a hint run from it to the slot. The
/// step is done when the player starts to drag that unit. It is also a requirement: that there is such a unit.
///
///     TutorialBehaviourEquipUnitDragAnimation:
///       library: Library
///       slots: Slots
///       firstUnit: wolves                      # comes before the others, if it is there
///       completeStepOnDrag: true               # otherwise it goes on with the next unit
///       highlightTemplate: highlight.yaml      # covers the unit
///       animationTemplate: hand.yaml           # has a LerpBetween
class TutorialBehaviourEquipUnitDragAnimation final : public SceneComponent,
                                                      public ITutorialRequirement,
                                                      public ITutorialStepActivity {
 public:
  void Describe(Fields& fields) override;

  bool IsRequirementMet() override;
  void Activate(TutorialStep& step) override;
  void Deactivate() override;

 private:
  static constexpr float PATIENCE = 3;

  void OnDisabled() override { Deactivate(); }
  void OnLateFrame() override;

  void ChooseTargets();
  Ref<ArmySlotDisplay> FindFreeSlot(const Entity& unit) const;
  void KeepInView();
  void ListenTo(const Ref<DragHandler>& unit);
  void OnBeganDragging();
  void ShowHighlight();
  void ShowWay();

  Ref<UnitLibraryDisplay> library_;
  Ref<ArmySlotCollectionDisplay> slots_;
  std::string firstUnit_;
  bool completeStepOnDrag_ = true;
  float secondsOutOfView_ = 0;
  Ref<SceneObject> highlightTemplate_;
  Ref<SceneObject> animationTemplate_;

  Ref<TutorialStep> step_;
  Ref<SceneObject> targetUnit_;
  Ref<SceneObject> targetSlot_;
  Ref<DragHandler> dragTarget_;
  Ref<SceneObject> highlight_;
  Ref<LerpBetween> animation_;
};

}  // namespace game
