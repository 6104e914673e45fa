/*
 * Follows one pointer from frame to frame and sends enter, exit, press, click, drag, drop and
 * scroll events to the objects concerned. They all carry the same event_, which also holds the
 * state between frames, so what a handler changes in it can affect later steps. MoveTo sets the
 * position, movement and hit that Press, Hold and Release then work with. Both Release and Cancel
 * end the press and the drag, but Cancel sends no click or drop.
 */
#include "engine/input/pointer.h"

#include <algorithm>
#include <utility>

#include "engine/core/clock.h"
#include "engine/input/event_system.h"
#include "engine/input/send_event.h"

namespace game {

Pointer::Pointer(int id, Vector2 position) {
  event_.PointerId = id;
  event_.Position = position;
}

template <class Handler>
void Pointer::Send(SceneObject* object, void (Handler::*method)(PointerEventData&)) {
  event_.IsUsed = false;
  SendEvent(object, method, event_);
}

void Pointer::MoveTo(Vector2 position) {
  event_.Delta = position - std::exchange(event_.Position, position);
  EventSystem& events = EventSystem::Current();
  SceneObject* hit = events.FindObjectAt(position);
  // A button shrinks when it is pressed, and would slip away from a finger on its edge. Lists and panels move too. So a
  // finger that hasn't gone far enough to drag stays on what it would click, unless something else covers that.
  const bool rests = glm::distance(position, event_.PressPosition) <= events.DragThreshold();
  const bool hasSlipped = clickTarget_ && rests && !(hit && hit->IsInside(*clickTarget_));
  SetHit(hasSlipped && events.IsUncovered(*clickTarget_) ? clickTarget_.Get() : hit);
}

// Hovering covers the hit object and all its parents. Going from button A to its sibling B in
// panel P changes the list from A, P to B, P: A gets "exit", B gets "enter", and P hears nothing.
// The new list is complete before the first event goes out.
void Pointer::SetHit(SceneObject* hit) {
  event_.Hit = hit;
  std::swap(formerHovered_, event_.Hovered);
  event_.Hovered.clear();
  for (SceneObject* object = hit; object; object = object->Parent()) event_.Hovered.emplace_back(object);

  for (const Ref<SceneObject>& object : formerHovered_) {
    if (object && !event_.IsOver(*object)) Send(object.Get(), &IPointerExitHandler::OnPointerExit);
  }
  for (const Ref<SceneObject>& object : event_.Hovered) {
    const bool isNew = std::ranges::find(formerHovered_, object.Get(), &Ref<SceneObject>::Get) == formerHovered_.end();
    if (isNew) Send(object.Get(), &IPointerEnterHandler::OnPointerEnter);
  }
}

void Pointer::Rescale(Vector2 scale) {
  event_.Position *= scale;
  event_.PressPosition *= scale;
  // The samples are in the old scale, and would give a false speed together with new ones.
  tracker_.Clear();
}

void Pointer::Press(PointerButton button) {
  event_.Button = button;
  event_.PressPosition = event_.Position;
  event_.PressHit = event_.Hit;
  event_.Delta = event_.Velocity = Vector2(0);
  // Set before the handlers below run, because they get the event by reference and may change it.
  event_.UsesDragThreshold = event_.CanPress = true;
  tracker_.Clear();
  tracker_.Add(Time().RealTime(), event_.Position);

  EventSystem& events = EventSystem::Current();
  if (events.Selected() && !event_.IsOver(*events.Selected())) events.SetSelected(nullptr);
  for (const Ref<SceneObject>& object : event_.Hovered) {
    Send(object.Get(), &IInitializePotentialDragHandler::OnInitializePotentialDrag);
  }
  if (!event_.CanPress) return;

  pressed_ = FindEventReceiver<IPointerDownHandler, IPointerUpHandler>(event_.Hit.Get());
  clickTarget_ = FindEventReceiver<IPointerClickHandler>(event_.Hit.Get());
  // A slider in a clickable row takes the press for itself, so the row isn't clicked. A button in
  // a panel that handles presses keeps its click.
  if (pressed_ && clickTarget_ && !clickTarget_->IsInside(*pressed_)) ForgoClick();
  Send(pressed_.Get(), &IPointerDownHandler::OnPointerDown);
}

void Pointer::Hold(float dragThreshold) {
  tracker_.Add(Time().RealTime(), event_.Position);
  event_.Velocity = tracker_.Velocity();
  Drag(dragThreshold);
}

void Pointer::Drag(float threshold) {
  if (event_.Delta == Vector2(0)) return;
  if (!event_.IsDragging) {
    if (!event_.UsesDragThreshold) threshold = 0;
    // Even with a threshold of 0 the finger must have left the press position, so BeginDrag
    // doesn't normalize a zero vector.
    if (glm::distance(event_.Position, event_.PressPosition) <= threshold) return;
    if (SceneObject* dragged = ChooseDragged()) BeginDrag(dragged, threshold);
  }
  Send(event_.Dragged.Get(), &IDragHandler::OnDrag);
}

// The nearest object with a drag handler is the start of the search and the fallback. The first
// object from there upwards with a handler that wants the drag gets it.
SceneObject* Pointer::ChooseDragged() const {
  SceneObject* nearest = FindEventReceiver<IDragHandler>(event_.PressHit.Get());
  for (SceneObject* object = nearest; object; object = object->Parent()) {
    for (SceneComponent* component : object->Components()) {
      const IDragHandler* handler = AsHandler<IDragHandler>(component);
      bool isWanted = false;
      if (handler) Guard(component, "WantsDrag", [&] { isWanted = handler->WantsDrag(event_); });
      if (isWanted) return object;
    }
  }
  return nearest;
}

void Pointer::BeginDrag(SceneObject* dragged, float threshold) {
  event_.Dragged = dragged;
  event_.IsDragging = true;
  ForgoClick();
  if (pressed_.Get() != dragged) {
    event_.IsCancelled = true;
    EndPress();
    event_.IsCancelled = false;
  }

  // Beginning at the threshold makes a drag equally long at any frame rate.
  const Vector2 position = event_.Position;
  // With a press at x = 0, a threshold of 10 and the finger at 30, "begin drag" sees a position
  // and delta of 10, and the "drag" after it has the other 20.
  event_.Delta = glm::normalize(position - event_.PressPosition) * threshold;
  event_.Position = event_.PressPosition + event_.Delta;
  Send(event_.Dragged.Get(), &IBeginDragHandler::OnBeginDrag);
  event_.Delta = position - std::exchange(event_.Position, position);
}

void Pointer::Release(float dragThreshold) {
  // The finger lifted at some time during the frame, so the frame's movement can make it look slower than it was.
  const Vector2 velocityBefore = event_.Velocity;
  // This last movement may still begin a drag, which forgoes the click.
  Hold(dragThreshold);
  if (glm::length(velocityBefore) > glm::length(event_.Velocity)) event_.Velocity = velocityBefore;

  EndPress();
  const Ref<SceneObject> clickTarget = std::exchange(clickTarget_, nullptr);
  if (clickTarget && clickTarget.Get() == FindEventReceiver<IPointerClickHandler>(event_.Hit.Get())) {
    Send(clickTarget.Get(), &IPointerClickHandler::OnPointerClick);
  }
  if (event_.Dragged && event_.Dragged->IsActive()) {
    Send(FindEventReceiver<IDropHandler>(event_.Hit.Get()), &IDropHandler::OnDrop);
  }
  // Comes last because it clears Dragged, which the drop handlers can still read.
  EndDrag();
}

void Pointer::Cancel() {
  event_.Delta = event_.Velocity = Vector2(0);
  event_.IsCancelled = true;
  ForgoClick();
  Leave();
  EndPress();
  EndDrag();
  event_.IsCancelled = false;
}

// The reference is cleared before the call, so a press gets one "up" at most.
void Pointer::EndPress() { Send(std::exchange(pressed_, nullptr).Get(), &IPointerUpHandler::OnPointerUp); }

void Pointer::EndDrag() {
  Send(event_.Dragged.Get(), &IEndDragHandler::OnEndDrag);
  event_.Dragged = nullptr;
  event_.IsDragging = false;
}

void Pointer::Scroll(Vector2 delta) {
  event_.ScrollDelta = delta;
  Send(FindEventReceiver<IScrollHandler>(event_.Hit.Get()), &IScrollHandler::OnScroll);
  event_.ScrollDelta = Vector2(0);
}

}  // namespace game
