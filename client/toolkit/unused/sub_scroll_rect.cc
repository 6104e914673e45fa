#include "client/toolkit/unused/sub_scroll_rect.h"

#include "engine/assets/codecs.h"
#include "engine/input/send_event.h"
#include "engine/scene/scene_object.h"
#include "engine/widgets/tracks.h"

namespace game {

namespace {

PointerEventData MakeCancelledDrag(int pointerId) {
  PointerEventData event;
  event.PointerId = pointerId;
  event.IsCancelled = true;
  return event;
}

}  // namespace

void SubScrollRect::Describe(Fields& fields) { fields.Add("parentScrollRect", parentScrollRect_); }

SceneObject* SubScrollRect::FindOuter() {
  if (!parentScrollRect_ && Owner().Parent()) parentScrollRect_ = Owner().Parent()->GetComponentInParents<ScrollView>();
  return parentScrollRect_ ? &parentScrollRect_->Owner() : nullptr;
}

void SubScrollRect::OnInitializePotentialDrag(PointerEventData& event) {
  // The objects above it get this event anyway.
  SceneObject* outer = FindOuter();
  if (outer && !Owner().IsInside(*outer)) {
    SendEvent(outer, &IInitializePotentialDragHandler::OnInitializePotentialDrag, event);
  }
}

void SubScrollRect::OnBeginDrag(PointerEventData& event) {
  SceneObject* outer = FindOuter();
  if (forwardedPointer_ || !outer || !parentScrollRect_->Scrolls(GetDragAxis(event))) return;
  // The inner view then ignores the rest of this drag, and is still free to spring back.
  PointerEventData cancelled = MakeCancelledDrag(event.PointerId);
  SendEvent(&Owner(), &IEndDragHandler::OnEndDrag, cancelled);
  forwardedPointer_ = event.PointerId;
  SendEvent(outer, &IBeginDragHandler::OnBeginDrag, event);
}

void SubScrollRect::OnDrag(PointerEventData& event) {
  if (forwardedPointer_ == event.PointerId) SendEvent(FindOuter(), &IDragHandler::OnDrag, event);
}

void SubScrollRect::OnEndDrag(PointerEventData& event) {
  if (forwardedPointer_ != event.PointerId) return;
  forwardedPointer_.reset();
  SendEvent(FindOuter(), &IEndDragHandler::OnEndDrag, event);
}

void SubScrollRect::OnDisabled() {
  if (!forwardedPointer_) return;
  PointerEventData cancelled = MakeCancelledDrag(*forwardedPointer_);
  OnEndDrag(cancelled);
}

}  // namespace game
