#include "client/menus/army/unit_library.h"

#include <algorithm>
#include <utility>

#include "client/toolkit/displays/pass_on.h"
#include "client/toolkit/lists/drag_handler.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/rect_transform.h"

namespace game {
namespace {

/// Whether the rectangles have more in common than an edge. On a canvas that covers the screen, they are upright.
bool Overlap(const RectTransform& a, const RectTransform& b) {
  constexpr int BOTTOM_LEFT = 0, TOP_RIGHT = 2;
  const auto first = a.WorldCorners(), second = b.WorldCorners();
  const auto startsBeforeEndOf = [](const auto& one, const auto& other) {
    return one[BOTTOM_LEFT].x < other[TOP_RIGHT].x && one[BOTTOM_LEFT].y < other[TOP_RIGHT].y;
  };
  return startsBeforeEndOf(first, second) && startsBeforeEndOf(second, first);
}

}  // namespace

// ---- An entry

void UnitLibraryEntryDisplay::Describe(Fields& fields) {
  MultiStateObjectDisplay::Describe(fields);
  fields.Add("dragHandler", dragHandler_);
  fields.Add("Click", &UnitLibraryEntryDisplay::Click);
}

void UnitLibraryEntryDisplay::OnCreated() {
  MultiStateObjectDisplay::OnCreated();
  dragHandler_->BeganDragging.Subscribe(this, [this](auto*) { Events.BeganDraggingUnit.Raise(data_); });
  dragHandler_->StoppedDragging.Subscribe(this, [this](auto*) { Events.StoppedDraggingUnit.Raise(data_); });
}

void UnitLibraryEntryDisplay::OnDataChanged() {
  MultiStateObjectDisplay::OnDataChanged();
  PassOn(data_, *this);
}

void UnitLibraryEntryDisplay::SetActiveState(const Ref<UnitStateDisplay>& state) {
  const Ref<UnitStateDisplay> previous = ActiveState();
  MultiStateObjectDisplay::SetActiveState(state);
  if (state == previous) return;
  if (previous) {
    previous->EventTriggered.UnsubscribeAll(this);
    dragHandler_->RemoveValidator<&UnitStateDisplay::ValidateDrag>(previous.Get());
  }
  if (!state) return;
  state->EventTriggered.Subscribe(this, [this](const Alert& alert) {
    Events.EventTriggered.Raise(alert);
    Events.RefusedUnit.Raise(data_);
  });
  dragHandler_->RegisterValidator<&UnitStateDisplay::ValidateDrag>(state.Get());
}

void UnitLibraryEntryDisplay::Click() {
  if (!ActiveState() || ActiveState()->IsClickable()) Events.UnitClicked.Raise(data_);
}

// ---- The place of an entry

void ArmyScreenPoolableUnitDisplay::OnDataChanged() {
  if (entry_) entry_->SetData(data_);
}

void ArmyScreenPoolableUnitDisplay::Borrow(const Ref<UnitLibraryEntryDisplay>& entry) {
  entry_ = entry;
  entry_->Owner().SetParent(&Owner());
  entry_->SetData(data_);
  OnRectChanged();
  entry_->Owner().SetActive(true);
}

void ArmyScreenPoolableUnitDisplay::OnRectChanged() {
  if (!entry_) return;
  RectTransform& entry = GetRectTransform(*entry_);
  const Vector2 scale = GetRectTransform(*this).Size() / entry.Size();
  entry.SetLocalScale(Vector3(std::min(scale.x, scale.y)));
}

Ref<UnitLibraryEntryDisplay> ArmyScreenPoolableUnitDisplay::GiveBack() {
  entry_->Owner().SetActive(false);
  return std::exchange(entry_, nullptr);
}

// ---- The library

void UnitLibraryDisplay::Describe(Fields& fields) {
  BaseObjectCollectionDisplay::Describe(fields);
  fields.Add("unitLibraryEntryTemplate", unitLibraryEntryTemplate_);
  fields.Add("maskTransform", maskTransform_);
  fields.Add("unitClicked", Events.UnitClicked);
  fields.Add("beganDraggingUnit", Events.BeganDraggingUnit);
  fields.Add("stoppedDraggingUnit", Events.StoppedDraggingUnit);
  fields.Add("eventTriggered", Events.EventTriggered);
}

void UnitLibraryDisplay::OnEnabled() {
  BaseObjectCollectionDisplay::OnEnabled();
  CanvasUpdater::Current().PostLayout.Subscribe<&UnitLibraryDisplay::UpdateVisibility>(this);
}

void UnitLibraryDisplay::OnDisabled() { CanvasUpdater::Current().PostLayout.UnsubscribeAll(this); }

void UnitLibraryDisplay::OnLateFrame() {
  // Scrolling runs no layout.
  if (GetRectTransform(*this).MoveCount() != checkedMoves_) UpdateVisibility();
}

void UnitLibraryDisplay::UpdateVisibility() {
  checkedMoves_ = GetRectTransform(*this).MoveCount();
  std::vector<Ref<ArmyScreenPoolableUnitDisplay>> appearing;
  for (const Ref<ArmyScreenPoolableUnitDisplay>& place : displays_) {
    const bool isVisible = Overlap(GetRectTransform(*place), *maskTransform_);
    if (isVisible && !place->Entry()) appearing.push_back(place);
    if (!isVisible && place->Entry()) pool_.push_back(place->GiveBack());
  }
  for (const auto& place : appearing) place->Borrow(TakeEntry(*place));
}

Ref<UnitLibraryEntryDisplay> UnitLibraryDisplay::TakeEntry(ArmyScreenPoolableUnitDisplay& place) {
  while (!pool_.empty()) {
    const Ref<UnitLibraryEntryDisplay> entry = pool_.back();
    pool_.pop_back();
    if (entry) return entry;  // others went with their places
  }
  const Ref<SceneObject> object = Instantiate(*unitLibraryEntryTemplate_, &place.Owner());
  const Ref<UnitLibraryEntryDisplay> entry = object->GetComponent<UnitLibraryEntryDisplay>();
  entry->Events.UnitClicked.Subscribe(this, [this](const auto& unit) { Events.UnitClicked.Raise(unit); });
  entry->Events.BeganDraggingUnit.Subscribe(this, [this](const auto& unit) { Events.BeganDraggingUnit.Raise(unit); });
  entry->Events.StoppedDraggingUnit.Subscribe(this, [this](const auto& u) { Events.StoppedDraggingUnit.Raise(u); });
  entry->Events.EventTriggered.Subscribe(this, [this](const Alert& alert) { Events.EventTriggered.Raise(alert); });
  entry->Events.RefusedUnit.Subscribe(this, [this](const auto& unit) { Events.RefusedUnit.Raise(unit); });
  return entry;
}

}  // namespace game
