#include "client/menus/tutorial/behaviours/drag_behaviours.h"

#include <cmath>
#include <utility>

#include "client/menus/army/army_slots.h"
#include "client/menus/army/unit_library.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/effects/animation_helpers.h"
#include "client/toolkit/layout/paginated_layout_group.h"
#include "client/toolkit/lists/drag_handler.h"
#include "client/toolkit/lists/scroll_rect_paginator.h"
#include "engine/canvas/canvas.h"
#include "engine/scene/instantiate.h"
#include "simulation/entities/entity.h"

namespace game {

// ---- The arrow

void TutorialBehaviourDragAnimation::Describe(Fields& fields) {
  TutorialBehaviourBase::Describe(fields);
  fields.Add("sourceTarget", sourceTarget_);
  fields.Add("destinationTarget", destinationTarget_);
  fields.Add("templateToInstantiate", templateToInstantiate_);
}

void TutorialBehaviourDragAnimation::ExecuteBehaviour() {
  sourceTarget_.ClearTarget();
  destinationTarget_.ClearTarget();
  if (!sourceTarget_.Target() || !destinationTarget_.Target() || !templateToInstantiate_) return;
  const Ref<Canvas> canvas = FindCanvas(*sourceTarget_.Target());
  instance_ = &GetRectTransform(*Instantiate(*templateToInstantiate_, &canvas->Owner()));
  OnLateFrame();
}

void TutorialBehaviourDragAnimation::UndoBehaviour() {
  if (const Ref<RectTransform> instance = std::exchange(instance_, nullptr)) instance->Owner().DestroyImmediate();
}

Ref<ArmySlotDisplay> TutorialBehaviourDragAnimation::FindSlot() {
  const Ref<UnitLibraryEntryDisplay> entry = sourceTarget_.FindComponent<UnitLibraryEntryDisplay>();
  if (!entry || !entry->Data() || !destinationTarget_.Target()) return nullptr;
  Ref<ArmySlotDisplay> fitting;
  for (const Ref<ArmySlotDisplay>& slot : destinationTarget_.Target()->GetComponentsInChildren<ArmySlotDisplay>()) {
    if (!slot->CanEquip(entry->Data().get())) continue;
    fitting = slot;
    if (!slot->Data()->IsOccupied()) break;
  }
  return fitting;
}

/// Again in every frame, because the window may change its size, and the lists may scroll.
void TutorialBehaviourDragAnimation::OnLateFrame() {
  if (!instance_) return;
  const Ref<ArmySlotDisplay> slot = FindSlot();
  instance_->Owner().SetActive(static_cast<bool>(slot));
  if (!slot) return;
  const Transform& canvas = instance_->Owner().Parent()->GetTransform();
  const Vector2 start = canvas.InverseTransformPoint(sourceTarget_.Target()->GetTransform().Position());
  const Vector2 way = Vector2(canvas.InverseTransformPoint(slot->GetTransform().Position())) - start;
  instance_->SetLocalPosition(Vector3(start, 0));
  instance_->SetLocalEulerAngles({0, 0, glm::degrees(std::atan2(way.y, way.x))});
  instance_->SetLocalScale({glm::length(way) / instance_->Size().x, 1, 1});
}

// ---- The moving hint

void TutorialBehaviourEquipUnitDragAnimation::Describe(Fields& fields) {
  fields.Add("library", library_);
  fields.Add("slots", slots_);
  fields.Add("firstUnit", firstUnit_);
  fields.Add("highlightTemplate", highlightTemplate_);
  fields.Add("animationTemplate", animationTemplate_);
}

bool TutorialBehaviourEquipUnitDragAnimation::IsRequirementMet() {
  ChooseTargets();
  return targetUnit_ && targetSlot_;
}

void TutorialBehaviourEquipUnitDragAnimation::Activate(TutorialStep& step) {
  step_ = &step;
  OnLateFrame();
}

void TutorialBehaviourEquipUnitDragAnimation::Deactivate() {
  step_ = nullptr;
  targetUnit_ = targetSlot_ = nullptr;
  ListenTo(nullptr);
  ShowHighlight();
  ShowWay();
}

void TutorialBehaviourEquipUnitDragAnimation::OnLateFrame() {
  if (!step_) return;
  ChooseTargets();
  ListenTo(targetUnit_ ? targetUnit_->GetComponentInChildren<DragHandler>() : nullptr);
  ShowHighlight();
  ShowWay();
}

void TutorialBehaviourEquipUnitDragAnimation::ChooseTargets() {
  targetUnit_ = targetSlot_ = nullptr;
  for (const auto& place : library_->ElementDisplays()) {
    const Entity* unit = place->Data().get();
    if (!unit || !Services::Get<PlayerDataService>().Data().GetUnit(unit->UID())) continue;
    const Ref<ArmySlotDisplay> slot = FindFreeSlot(*unit);
    const bool isPreferred = unit->UID() == firstUnit_;
    if (!slot || (targetUnit_ && !isPreferred)) continue;
    targetUnit_ = &place->Owner();
    targetSlot_ = &slot->Owner();
    if (isPreferred) return;
  }
}

Ref<ArmySlotDisplay> TutorialBehaviourEquipUnitDragAnimation::FindFreeSlot(const Entity& unit) const {
  for (const Ref<ArmySlotDisplay>& slot : slots_->ElementDisplays()) {
    if (slot->Data() && !slot->Data()->IsOccupied() && slot->CanEquip(&unit)) return slot;
  }
  return nullptr;
}

void TutorialBehaviourEquipUnitDragAnimation::TurnToPageOf(const SceneObject& unit) {
  const auto pages = library_->GetComponent<PaginatedLayoutGroup>();
  const auto paginator = library_->GetComponentInParents<ScrollRectPaginator>();
  if (pages && paginator) paginator->SetPage(static_cast<int>(unit.SiblingIndex()) / pages->ElementsPerPage(), false);
}

/// The library lends its cards to the units that are in view, so a unit's card can change.
void TutorialBehaviourEquipUnitDragAnimation::ListenTo(const Ref<DragHandler>& unit) {
  if (dragTarget_ == unit) return;
  if (dragTarget_) dragTarget_->BeganDragging.UnsubscribeAll(this);
  dragTarget_ = unit;
  if (dragTarget_) {
    dragTarget_->BeganDragging.Subscribe(this, [this](auto*) { OnBeganDragging(); });
  }
}

void TutorialBehaviourEquipUnitDragAnimation::OnBeganDragging() {
  if (step_) step_->Complete();
}

void TutorialBehaviourEquipUnitDragAnimation::ShowHighlight() {
  if (highlight_ && highlight_->Parent() == targetUnit_.Get()) return;
  if (highlight_) highlight_->DestroyImmediate();
  if (!targetUnit_) return;
  TurnToPageOf(*targetUnit_);
  highlight_ = Instantiate(*highlightTemplate_, targetUnit_.Get());
  GetRectTransform(*highlight_).FillParent();
}

void TutorialBehaviourEquipUnitDragAnimation::ShowWay() {
  if (!targetUnit_ || !targetSlot_) {
    if (animation_) animation_->GetTransform().Owner().DestroyImmediate();
    return;
  }
  if (!animation_) {
    const Ref<Canvas> canvas = FindCanvas(*targetUnit_);
    animation_ = Instantiate(*animationTemplate_, &canvas->Owner())->GetComponentInChildren<LerpBetween>();
  }
  animation_->From = &targetUnit_->GetTransform();
  animation_->To = &targetSlot_->GetTransform();
}

}  // namespace game
