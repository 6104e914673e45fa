/*
 * Works out where a rectangle lies on its canvas from its anchors, pivot, anchored position and
 * size delta. Sizes and positions are computed on demand from the parent's rectangle, which asks
 * its own parent in turn. Changes to the values end in OnFieldsAnimated, which marks the move and
 * then compares the new rectangle with knownRect_. A difference goes to the layout, the object's
 * components and its child rectangles.
 */
#include "engine/canvas/rect_transform.h"

#include <fmt/format.h>

#include <stdexcept>
#include <tuple>
#include <utility>

#include "engine/assets/codecs.h"
#include "engine/canvas/layout.h"
#include "engine/scene/scene_object.h"

namespace game {

void Codec<Anchors>::Read(const YamlNode& node, Anchors& value, AssetReader& reader) {
  if (node.IsList()) {
    Vector4 numbers{0};
    Codec<Vector4>::Read(node, numbers, reader);
    value = {{numbers[0], numbers[1]}, {numbers[2], numbers[3]}};
    return;
  }
  const size_t place = ReadEnumerator(node,
                                      "BottomLeft Bottom BottomRight BottomEdge Left Center Right Row "
                                      "TopLeft Top TopRight TopEdge LeftEdge Column RightEdge Fill");
  // The remainder by 4 picks the column for x and the quotient the row for y, and the last entry
  // spans the whole side. TopEdge is 11, so x takes entry 3, from 0 to 1, and y takes entry 2,
  // which is 1 twice. The names have to stay in this order.
  constexpr float MIN[] = {0, 0.5f, 1, 0};
  constexpr float MAX[] = {0, 0.5f, 1, 1};
  value = {{MIN[place % 4], MIN[place / 4]}, {MAX[place % 4], MAX[place / 4]}};
}

void RectTransform::Describe(Fields& fields) {
  fields.Add("anchors", anchors_);
  fields.Add("pivot", pivot_);
  fields.Add("position", anchoredPosition_);
  fields.Add("size", sizeDelta_);
  fields.Add("z", local_.Position.z);
  fields.Add("rotation", local_.Rotation);
  fields.Add("scale", local_.Scale);
}

void RectTransform::OnFieldsAnimated() {
  MarkMoved();
  NotifyIfResized();
}

Vector3 RectTransform::LocalPosition() const { return {AnchorPoint() + anchoredPosition_, local_.Position.z}; }

void RectTransform::SetLocalPosition(Vector3 position) {
  // The base keeps only z, because LocalPosition takes x and y from the anchors instead of local_.
  Transform::SetLocalPosition({0, 0, position.z});
  SetAnchoredPosition(Vector2(position) - AnchorPoint());
}

void RectTransform::SetAnchors(Vector2 min, Vector2 max) {
  if (anchors_ == Anchors{min, max}) return;
  // An unset pivot is the middle of the anchors and would move with them, so it is pinned to its
  // present value first.
  pivot_ = Pivot();
  anchors_ = {min, max};
  OnFieldsAnimated();
}

void RectTransform::SetPivot(Vector2 pivot) {
  if (pivot == Pivot()) return;
  pivot_ = pivot;
  OnFieldsAnimated();
}

Vector2 RectTransform::Size() const {
  if (anchors_.Min == anchors_.Max) return sizeDelta_;
  return ParentRect().Size() * (anchors_.Max - anchors_.Min) + sizeDelta_;
}

void RectTransform::SetSizeWithCurrentAnchors(Axis axis, float size) {
  Vector2 delta = sizeDelta_;
  // Solves Size for the delta: with a parent 400 wide and anchors at 0 and 1, a size of 300 gives
  // -100.
  delta[axis] = size - ParentRect().Size()[axis] * (anchors_.Max - anchors_.Min)[axis];
  SetSizeDelta(delta);
}

void RectTransform::SetInsetAndSize(Axis axis, float inset, float size) {
  const auto before = std::tuple(anchors_, anchoredPosition_, sizeDelta_);
  pivot_ = Pivot();
  const float pivot = (*pivot_)[axis];
  anchors_.Min[axis] = anchors_.Max[axis] = axis == HORIZONTAL ? 0 : 1;
  // The pivot lies inside the rectangle by its share of the size. Inset 10, size 80 and pivot 0.5
  // give 50 from the left edge, or -50 from the top, as y points up.
  anchoredPosition_[axis] = axis == HORIZONTAL ? inset + size * pivot : -inset - size * (1 - pivot);
  sizeDelta_[axis] = size;
  if (before != std::tuple(anchors_, anchoredPosition_, sizeDelta_)) OnFieldsAnimated();
}

void RectTransform::FillParent() {
  SetAnchors(Vector2(0), Vector2(1));
  SetOffsets(Vector2(0), Vector2(0));
}

Rect RectTransform::GetRect() const {
  const Vector2 size = Size();
  const Vector2 min = -Pivot() * size;
  return {min.x, min.y, size.x, size.y};
}

std::array<Vector3, 4> RectTransform::WorldCorners() const {
  const Rect rect = GetRect();
  const Vector2 min = rect.Min(), max = rect.Max();
  return {TransformPoint({min, 0}), TransformPoint({min.x, max.y, 0}), TransformPoint({max, 0}),
          TransformPoint({max.x, min.y, 0})};
}

void RectTransform::OnEnabled() { MarkLayoutDirty(*this); }

void RectTransform::OnDisabled() { MarkLayoutDirty(*this); }

Rect RectTransform::ParentRect() const {
  const RectTransform* parent = Owner().Parent() ? FindRectTransform(*Owner().Parent()) : nullptr;
  return parent ? parent->GetRect() : Rect{};
}

Vector2 RectTransform::AnchorPoint() const {
  const Rect parent = ParentRect();
  return parent.Min() + parent.Size() * glm::mix(anchors_.Min, anchors_.Max, Pivot());
}

void RectTransform::Place(Vector2 anchoredPosition, Vector2 sizeDelta) {
  if (anchoredPosition == anchoredPosition_ && sizeDelta == sizeDelta_) return;
  anchoredPosition_ = anchoredPosition;
  sizeDelta_ = sizeDelta;
  OnFieldsAnimated();
}

void RectTransform::NotifyIfResized() {
  const Rect rect = GetRect();
  // The new rectangle is stored before anyone is told, so a callback that leads back here without
  // another change stops at once. A mere move ends here too, and the children aren't visited.
  if (std::exchange(knownRect_, rect) == rect) return;
  MarkLayoutResized(*this);
  // By index, because a callback may change the lists.
  const SceneObject& object = Owner();
  for (size_t i = 1; i < object.Components().size(); ++i) {
    object.Components()[i]->Notify(&SceneComponent::OnRectChanged, "OnRectChanged");
  }
  for (size_t i = 0; i < object.Children().size(); ++i) {
    if (RectTransform* child = FindRectTransform(*object.Children()[i])) child->NotifyIfResized();
  }
}

RectTransform* FindRectTransform(const SceneMember& member) {
  Transform& transform = member.GetTransform();
  // The class is compared exactly, which misses nothing because RectTransform is final.
  return &transform.Class() == &ClassInfo::Of<RectTransform>() ? static_cast<RectTransform*>(&transform) : nullptr;
}

RectTransform& GetRectTransform(const SceneMember& member) {
  if (RectTransform* rect = FindRectTransform(member)) return *rect;
  throw std::logic_error(fmt::format("[RectTransform] {} needs a RectTransform.", member.DebugName()));
}

}  // namespace game
