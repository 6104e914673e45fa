// Hints that show how a unit gets into the army.
#pragma once

#include <string>

#include "client/menus/tutorial/scene_object_finders.h"
#include "client/menus/tutorial/tutorial_behaviour_base.h"

namespace game {

class ArmySlotCollectionDisplay;
class ArmySlotDisplay;
class DragHandler;
class Entity;
class LerpBetween;
class RectTransform;
class UnitLibraryDisplay;

/// Stretches an arrow from a unit of the library to the slot where it fits: the first free one, or else the last.
///
///     TutorialBehaviourDragAnimation:
///       sourceTarget: Library/raiders          # has a UnitLibraryEntryDisplay
///       destinationTarget: Slots
///       templateToInstantiate: arrow.yaml      # points to the right
class TutorialBehaviourDragAnimation final : public TutorialBehaviourBase {
 public:
  void Describe(Fields& fields) override;

 private:
  void ExecuteBehaviour() override;
  void UndoBehaviour() override;
  void OnLateFrame() override;
  Ref<ArmySlotDisplay> FindSlot();

  SceneObjectTarget sourceTarget_;
  SceneObjectTarget destinationTarget_;
  Ref<SceneObject> templateToInstantiate_;
  Ref<RectTransform> instance_;
};

/// Highlights the first unit of the library that fits into a free slot, and lets a hint run from it to the slot. The
/// step is done when the player starts to drag that unit. It is also a requirement: that there is such a unit.
///
///     TutorialBehaviourEquipUnitDragAnimation:
///       library: Library
///       slots: Slots
///       firstUnit: wolves                      # comes before the others, if it is there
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
  void OnDisabled() override { Deactivate(); }
  void OnLateFrame() override;

  void ChooseTargets();
  Ref<ArmySlotDisplay> FindFreeSlot(const Entity& unit) const;
  void TurnToPageOf(const SceneObject& unit);
  void ListenTo(const Ref<DragHandler>& unit);
  void OnBeganDragging();
  void ShowHighlight();
  void ShowWay();

  Ref<UnitLibraryDisplay> library_;
  Ref<ArmySlotCollectionDisplay> slots_;
  std::string firstUnit_;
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
