#include "client/menus/tutorial/behaviours/drag_behaviours.h"

#include "client/menus/army/army_slots.h"
#include "client/menus/army/unit_library.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/effects/animation_helpers.h"
#include "client/toolkit/layout/paginated_layout_group.h"
#include "client/toolkit/lists/drag_handler.h"
#include "client/toolkit/lists/scroll_rect_paginator.h"
#include "engine/canvas/canvas.h"
#include "engine/core/clock.h"
#include "engine/scene/instantiate.h"
#include "simulation/entities/entity.h"

namespace game {

void TutorialBehaviourEquipUnitDragAnimation::Describe(Fields& fields) {
  fields.Add("library", library_);
  fields.Add("slots", slots_);
  fields.Add("firstUnit", firstUnit_);
  fields.Add("completeStepOnDrag", completeStepOnDrag_);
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
  KeepInView();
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
  // A slot also accepts a unit that moves there from another one.
  for (const Ref<ArmySlotDisplay>& slot : slots_->ElementDisplays()) {
    if (slot->Data() && slot->Data()->UnitId() == unit.UID()) return nullptr;
  }
  for (const Ref<ArmySlotDisplay>& slot : slots_->ElementDisplays()) {
    if (slot->Data() && !slot->Data()->IsOccupied() && slot->CanEquip(&unit)) return slot;
  }
  return nullptr;
}

/// At once for a new target. Afterwards the player may look at other pages for a while.
void TutorialBehaviourEquipUnitDragAnimation::KeepInView() {
  const auto place = targetUnit_ ? targetUnit_->GetComponent<ArmyScreenPoolableUnitDisplay>() : nullptr;
  if (!place || place->Entry()) {
    secondsOutOfView_ = 0;
    return;
  }
  secondsOutOfView_ += Time().UnscaledDeltaTime();
  if (secondsOutOfView_ < PATIENCE && highlight_ && highlight_->Parent() == targetUnit_.Get()) return;
  secondsOutOfView_ = 0;
  const auto pages = library_->GetComponent<PaginatedLayoutGroup>();
  const auto paginator = library_->GetComponentInParents<ScrollRectPaginator>();
  if (!pages || !paginator) return;
  paginator->SetPage(static_cast<int>(targetUnit_->SiblingIndex()) / pages->ElementsPerPage(), false);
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
  if (step_ && completeStepOnDrag_) step_->Complete();
}

void TutorialBehaviourEquipUnitDragAnimation::ShowHighlight() {
  if (highlight_ && highlight_->Parent() == targetUnit_.Get()) return;
  if (highlight_) highlight_->DestroyImmediate();
  if (!targetUnit_) return;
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
