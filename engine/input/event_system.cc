/*
 * Passes the input on to handlers in the scene. Keys, text and compositions go to the selected
 * object, and `SetSelected` tells the former and the new one of a change. Touches and the mouse
 * each have a `Pointer`, found by its id, that stays from one call of `SendPointerEvents` to the
 * next. That method first brings pointers up to date, and then lets those leave whose finger or
 * mouse is gone.
 */
#include "engine/input/event_system.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "engine/app/app.h"
#include "engine/canvas/hit_test.h"
#include "engine/canvas/screen_points.h"
#include "engine/input/send_event.h"
#include "engine/math/scalars.h"

namespace game {
namespace {

/// For screens that are coarse or don't tell their density.
constexpr int MIN_DRAG_THRESHOLD = 10;

}  // namespace

EventSystem& EventSystem::Current() { return App::Current().Global<EventSystem>(); }

float EventSystem::DragThreshold() const {
  const Screen& screen = CurrentScreen();
  // A tenth of an inch in native pixels, then scaled to those that are drawn. At 400 dpi that is
  // 40, or 20 when drawing at half the width.
  const int nativePixels = std::max(MIN_DRAG_THRESHOLD, RoundToInt(screen.NativeDpi() / 10));
  return static_cast<float>(nativePixels * screen.Size().x) / static_cast<float>(screen.NativeSize().x);
}

void EventSystem::SetSelected(SceneObject* object) {
  if (selected_.Get() == object) return;
  const Ref<SceneObject> former = std::exchange(selected_, object);
  BaseEventData deselect, select;
  // The flag is cleared before the handler runs. If that handler selects B while C was being
  // selected, the inner call sends C no deselect, announces B and sets the flag again. The outer
  // call then sees it set and sends nothing more.
  if (std::exchange(isSelectionAnnounced_, false)) SendEvent(former.Get(), &IDeselectHandler::OnDeselect, deselect);
  // That handler may have selected something itself.
  if (!std::exchange(isSelectionAnnounced_, true)) SendEvent(Selected(), &ISelectHandler::OnSelect, select);
}

SceneObject* EventSystem::FindObjectAt(Vector2 position) {
  RaycastCanvases(position, &hits_);
  return hits_.empty() ? nullptr : &hits_.front()->Owner();
}

bool EventSystem::IsUncovered(const SceneObject& object) {
  const RectTransform* rect = FindRectTransform(object);
  // Without a rectangle there is no place to test, so the object counts as uncovered.
  if (!rect) return true;
  const SceneObject* hit = FindObjectAt(LocalPointToScreenPoint(*rect, rect->GetRect().Center()));
  // A hit on something inside the object, such as a button's label, counts as the object. No hit
  // at all counts as covered.
  return hit && hit->IsInside(object);
}

void EventSystem::SendKey(const KeyEvent& key) {
  // Kept, because the key handler may select something else. Cancel and submit still belong to the
  // object that got the key.
  const Ref<SceneObject> receiver = selected_;
  KeyEventData event{{}, key.Code, key.Modifiers, key.Action == KeyAction::Repeat};
  SendEvent(receiver.Get(), &IKeyHandler::OnKey, event);
  if (!receiver || event.IsUsed || event.IsRepeat) return;
  if (key.Code == Key::Escape) SendEvent(receiver.Get(), &ICancelHandler::OnCancel, event);
  // Enter must not press a button that a popup has covered since it was tapped.
  if (key.Code == Key::Enter && IsUncovered(*receiver)) SendEvent(receiver.Get(), &ISubmitHandler::OnSubmit, event);
}

void EventSystem::SendText(const TextEvent& text) {
  TextEventData event{{}, text.Text};
  SendEvent(Selected(), &ITextHandler::OnText, event);
}

void EventSystem::SendComposition(const CompositionEvent& composition) {
  TextEventData event{{}, composition.Text, composition.Caret};
  SendEvent(Selected(), &ITextHandler::OnComposition, event);
}

void EventSystem::SendPointerEvents(const Input& input) {
  for (const Touch& touch : input.Touches()) Follow(touch);

  const std::optional<Vector2> mousePosition = input.MousePosition();
  if (mousePosition) {
    Pointer& mouse = GetPointer(MOUSE_FINGER, *mousePosition);
    // While a button is down, the mouse is also among the touches, and `Follow` has already moved
    // it.
    if (!input.FindTouch(MOUSE_FINGER)) mouse.MoveTo(*mousePosition);
    if (input.WheelDelta() != Vector2(0)) mouse.Scroll(input.WheelDelta());
  }

  // A finger is gone once it lifts, but the mouse stays after a click, since it goes on hovering.
  const auto isGone = [&](const Pointer& pointer) {
    if (pointer.Id() == MOUSE_FINGER) return !mousePosition;
    const Touch* touch = input.FindTouch(pointer.Id());
    return !touch || touch->IsLifted();
  };
  // All of them leave before any is erased, so no handler runs while the list is being changed by
  // the erasure.
  for (Pointer& pointer : pointers_) {
    if (isGone(pointer)) pointer.Leave();
  }
  std::erase_if(pointers_, isGone);
}

void EventSystem::Follow(const Touch& touch) {
  Pointer& pointer = GetPointer(touch.FingerId, touch.Position);
  // Returns before the move, so a cancelled touch doesn't first act at its last position.
  if (touch.Phase == TouchPhase::Cancelled) return pointer.Cancel();

  const float threshold = DragThreshold();
  pointer.MoveTo(touch.Position);
  if (touch.Phase == TouchPhase::Began) {
    // The new press is in the list already, so the count below includes it, and only more than 1
    // means another finger.
    pointer.Press(touch.Button);
    // Two fingers on one button must not buy twice.
    if (std::ranges::count(pointers_, pointer.ClickTarget(), &Pointer::ClickTarget) > 1) pointer.ForgoClick();
  } else if (touch.Phase == TouchPhase::Ended) {
    pointer.Release(threshold);
  } else {
    pointer.Hold(threshold);
  }
}

Pointer& EventSystem::GetPointer(int id, Vector2 position) {
  const auto pointer = std::ranges::find(pointers_, id, &Pointer::Id);
  // A known id keeps its state from earlier calls. A new one starts at the given position.
  return pointer == pointers_.end() ? pointers_.emplace_back(id, position) : *pointer;
}

void EventSystem::RescalePointers(Vector2 scale) {
  for (Pointer& pointer : pointers_) pointer.Rescale(scale);
}

}  // namespace game
