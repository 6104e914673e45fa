/*
 * Moves an object or a copy of it with one pointer. OnBeginDrag asks the validators and the group,
 * picks the target and lifts it, OnDrag follows the pointer that began, and a release, an abort, a
 * refusal and disabling all end in EndDrag. Lift has to come first, because it records the
 * placement that SnapBack needs and the actions with which EndDrag undoes its flags.
 */
#include "client/toolkit/lists/drag_handler.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

#include "client/toolkit/lists/drag_group.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/layout_element.h"
#include "engine/canvas/screen_points.h"
#include "engine/scene/instantiate.h"

namespace game {

namespace {

/// Sets a flag of a component, which is added if the object lacks it, and returns the action that undoes this. Adding a
/// second one wouldn't do, because the canvas heeds only the first.
template <class Component>
std::function<void()> OverrideFlag(SceneObject& object, bool (Component::*get)() const, void (Component::*set)(bool),
                                   bool value) {
  const Ref<Component> existing = object.GetComponent<Component>();
  const Ref<Component> component = existing ? existing : object.AddComponent<Component>();
  const bool oldValue = ((*component).*get)();
  ((*component).*set)(value);
  // Captures copies, since it runs when the drag ends and these locals are long gone.
  return [=] {
    if (!component) return;
    // An added component is removed at once, so that the object is as it was before the drag.
    if (!existing) return component->DestroyImmediate();
    ((*component).*set)(oldValue);
  };
}

/// Keeps its size and its place in the world, and makes the size independent of the parent.
void Unanchor(RectTransform& rect) {
  // Both are read first, because new anchors can change them.
  const Vector2 size = rect.Size();
  const Vector3 position = rect.Position();
  rect.SetAnchors(Vector2(0.5f), Vector2(0.5f));
  rect.SetSizeDelta(size);
  rect.SetPosition(position);
}

}  // namespace

void DragHandler::Describe(Fields& fields) {
  fields.Add("useClone", UseClone);
  fields.Add("parentToCanvas", parentToCanvas_);
  fields.Add("minAngle", minAngle_);
  fields.Add("endDragBehaviour", EndDragBehaviour);
  fields.Add("beganDragging", BeganDragging);
  fields.Add("whileDragging", WhileDragging);
  fields.Add("stoppedDragging", StoppedDragging);
}

bool DragHandler::AddValidator(Validator validator) {
  std::erase_if(validators_, [](const Validator& old) { return !old.Owner; });
  if (std::find(validators_.begin(), validators_.end(), validator) != validators_.end()) return false;
  validators_.push_back(std::move(validator));
  return true;
}

bool DragHandler::IsAllowed() const {
  // A validator may add or remove others while it is asked, which would upset a loop over the list
  // itself.
  const std::vector<Validator> snapshot = validators_;
  // An owner may be gone by its turn. Its validator then no longer has a say.
  return std::ranges::all_of(snapshot, [this](const Validator& asked) { return !asked.Owner || asked.Allows(*this); });
}

bool DragHandler::WantsDrag(const PointerEventData& event) const {
  const Vector2 way = glm::abs(event.Position - event.PressPosition);
  // At 20 degrees, a drag of 100 to the side has to go at least 36.4 up or down. At 0, every
  // direction will do.
  return way.y >= way.x * std::tan(glm::radians(minAngle_));
}

void DragHandler::OnBeginDrag(PointerEventData& event) {
  if (event.IsUsed || IsDragging() || !IsAllowed()) return;
  canvas_ = FindCanvas(*this);
  if (canvas_->GetMode() == Canvas::Mode::World) {
    throw std::logic_error("[DragHandler] Canvas rendermode of World is not supported.");
  }
  // The group is asked after all other checks, because a granted drag takes a place that is given
  // back only at the end of the drag.
  group_ = GetComponentInParents<DragGroup>();
  if (group_ && !group_->RegisterDrag(this)) return;

  dragTarget_ = UseClone ? &MakeClone() : &GetRectTransform(*this);
  Lift();
  // Keeps the target from jumping to the finger: if it is at 300 and the pointer at 280, the
  // offset is 20, and a pointer at 400 puts it at 420.
  dragOffset_ = dragTarget_->Position() - Translate(event.Position);
  // Set before the event is raised, so that a listener can already abort the drag.
  draggingPointer_ = event.PointerId;
  BeganDragging.Raise(&event);
}

void DragHandler::OnDrag(PointerEventData& event) {
  if (draggingPointer_ != event.PointerId) return;
  // The target may have been destroyed on the way, or a validator may have changed its mind.
  if (!dragTarget_ || !canvas_ || !IsAllowed()) return EndDrag(&event);
  dragTarget_->SetPosition(Translate(event.Position) + dragOffset_);
  WhileDragging.Raise(&event);
}

void DragHandler::OnEndDrag(PointerEventData& event) {
  // Other fingers can't end the drag, but an event without a pointer can.
  if (draggingPointer_ != event.PointerId && event.PointerId != PointerEventData::NO_POINTER) return;
  EndDrag(event.IsCancelled ? nullptr : &event);
}

Vector3 DragHandler::Translate(Vector2 screenPosition) const {
  const RectTransform& root = canvas_->RootRect();
  // A screen point that has no counterpart on the canvas counts as the origin of its root.
  return root.TransformPoint({ScreenPointToLocalPoint(root, screenPosition).value_or(Vector2(0)), 0});
}

RectTransform& DragHandler::MakeClone() const {
  const Ref<DragHandler> copy = Instantiate(*this, Owner().Parent());
  // The copy has a handler too, which mustn't start drags of its own.
  copy->SetEnabled(false);
  Unanchor(GetRectTransform(*copy));
  return GetRectTransform(*copy);
}

void DragHandler::Lift() {
  RectTransform& rect = *dragTarget_;
  SceneObject& object = rect.Owner();
  StartParent = object.Parent();
  StartSiblingIndex = object.SiblingIndex();
  // Has to be read before the anchors and the parent change below.
  start_ = {rect.AnchoredPosition(), rect.LocalScale(), {rect.AnchorMin(), rect.AnchorMax()}, rect.SizeDelta()};

  if (parentToCanvas_) {
    // While its anchors are apart, the size depends on the parent, and the move to the canvas
    // would stretch it.
    Unanchor(rect);
    object.SetParent(&canvas_->Owner(), Keep::World);
    object.SetAsLastSibling();
  }
  // Without the second flag, a layout around the object would pull it back into its place.
  restorers_ = {OverrideFlag(object, &CanvasGroup::BlocksRaycasts, &CanvasGroup::SetBlocksRaycasts, false),
                OverrideFlag(object, &LayoutElement::IgnoresLayout, &LayoutElement::SetIgnoreLayout, true)};
}

void DragHandler::SnapBack() {
  RectTransform& rect = *dragTarget_;
  // Its parent was destroyed during the drag. It would have gone too, if the drag hadn't moved it to the canvas.
  if (!StartParent) return rect.Owner().Destroy();
  if (parentToCanvas_) rect.Owner().SetParent(StartParent.Get());
  rect.Owner().SetSiblingIndex(StartSiblingIndex);
  // The anchors come before the size and the position, which are relative to them.
  rect.SetAnchors(start_.AnchoredTo.Min, start_.AnchoredTo.Max);
  rect.SetSizeDelta(start_.SizeDelta);
  rect.SetLocalScale(start_.LocalScale);
  rect.SetAnchoredPosition(start_.AnchoredPosition);
}

void DragHandler::EndDrag(const PointerEventData* event) {
  // Clearing the pointer first makes a nested or repeated call return here, so each drag raises
  // `StoppedDragging` once.
  if (!std::exchange(draggingPointer_, std::nullopt)) return;
  if (group_) group_->ReleaseDrag(this);
  const auto restorers = std::exchange(restorers_, {});
  if (dragTarget_ && EndDragBehaviour == EndDragAction::Destroy) {
    dragTarget_->Owner().Destroy();  // until then, it stays out of the layout
  } else if (dragTarget_) {
    for (const auto& restore : restorers) restore();
    if (EndDragBehaviour == EndDragAction::SnapBack) SnapBack();
  }
  // Comes last, so that listeners find the object settled and IsDragging() false.
  StoppedDragging.Raise(event);
}

}  // namespace game
