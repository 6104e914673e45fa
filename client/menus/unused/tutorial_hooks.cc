#include "client/menus/unused/tutorial_hooks.h"

#include <algorithm>

#include "engine/input/input.h"

namespace game {

bool TutorialHookButtonClick::AttachHook() {
  if (!TutorialHookWithTarget::AttachHook()) return false;
  Found()->Clicked.Subscribe(this, [this] { FireHook(); });
  return true;
}

void TutorialHookButtonClick::DetachHook() {
  if (Found()) Found()->Clicked.UnsubscribeAll(this);
  TutorialHookWithTarget::DetachHook();
}

bool TutorialHookUnitClicked::AttachHook() {
  if (!TutorialHookWithTarget::AttachHook()) return false;
  Found()->Events.UnitClicked.Subscribe(this, [this](const auto&) { FireHook(); });
  return true;
}

void TutorialHookUnitClicked::DetachHook() {
  if (Found()) Found()->Events.UnitClicked.UnsubscribeAll(this);
  TutorialHookWithTarget::DetachHook();
}

void TutorialHookDragHandler::Describe(Fields& fields) {
  TutorialHookWithTarget::Describe(fields);
  fields.Add("dragType", dragType_);
}

DragHandler::DragEvent& TutorialHookDragHandler::Event() const {
  switch (dragType_) {
    case DragEventType::StartedDragging:
      return Found()->BeganDragging;
    case DragEventType::Dragging:
      return Found()->WhileDragging;
    default:
      return Found()->StoppedDragging;
  }
}

bool TutorialHookDragHandler::AttachHook() {
  if (!TutorialHookWithTarget::AttachHook()) return false;
  Event().Subscribe(this, [this](const PointerEventData*) { FireHook(); });
  return true;
}

void TutorialHookDragHandler::DetachHook() {
  if (Found()) Event().UnsubscribeAll(this);
  TutorialHookWithTarget::DetachHook();
}

void TutorialHookCompleteOnDestroy::OnDestroyed() {
  const Ref<TutorialStep> step = IsAttached() ? Step() : nullptr;
  TutorialHookBase::OnDestroyed();
  if (step) step->Complete();
}

void TutorialHookEventReceived::Describe(Fields& fields) {
  TutorialHookBase::Describe(fields);
  fields.Add("eventNameToLookFor", eventNameToLookFor_);
}

void TutorialHookEventReceived::ReceiveInput(const std::string& inputEvent, const EventData&) {
  if (inputEvent == eventNameToLookFor_) FireHook();
}

void TutorialHookForgesUpdated::Describe(Fields& fields) {
  TutorialHookBase::Describe(fields);
  fields.Add("forgesEmpty", forgesEmpty_);
}

bool TutorialHookForgesUpdated::AttachHook() {
  Services::Get<PlayerDataService>().ForgesUpdated.Subscribe<&TutorialHookForgesUpdated::OnForgesUpdated>(this);
  return true;
}

void TutorialHookForgesUpdated::DetachHook() {
  if (const auto player = Services::Find<PlayerDataService>()) player->ForgesUpdated.UnsubscribeAll(this);
}

void TutorialHookForgesUpdated::OnForgesUpdated(const LocalPlayerData::ForgeList& forges) {
  const bool areEmpty = std::ranges::all_of(forges, [](const auto& forge) { return forge->Message.keyid().empty(); });
  if (areEmpty || !forgesEmpty_.IsActive) FireHook();
}

void TutorialHookMouseUp::OnLateFrame() {
  if (IsAttached() && Input::Current().WasPrimaryReleased()) FireHook();
}

void TutorialHookTimePassed::Describe(Fields& fields) {
  TutorialHookBase::Describe(fields);
  fields.Add("timeToWait", timeToWait_);
}

bool TutorialHookTimePassed::AttachHook() {
  if (timeToWait_ > 0) wait_ = CallLater(timeToWait_, [this] { FireHook(); });
  return timeToWait_ > 0;
}

void TutorialHookTutorialProgressAnimated::Describe(Fields& fields) {
  TutorialHookBase::Describe(fields);
  fields.Add("target", target_);
}

void TutorialHookTutorialProgressAnimated::OnFrame() {
  if (IsAttached() && target_ && target_->IsFinished()) FireHook();
}

}  // namespace game
