#pragma once

#include <array>
#include <optional>

#include "engine/math/rect.h"
#include "engine/scene/transform.h"

namespace game {

/// The values are the indices of a `Vector2`.
enum Axis { HORIZONTAL, VERTICAL };

/// Two points of the parent's rectangle, where (0, 0) is its bottom left corner and (1, 1) its top right one.
struct Anchors {
  Vector2 Min{0.5f};
  Vector2 Max{0.5f};
  bool operator==(const Anchors&) const = default;
};

/// `[minX, minY, maxX, maxY]`, or a name:
///
///     TopLeft     Top     TopRight       TopEdge
///     Left        Center  Right          Row
///     BottomLeft  Bottom  BottomRight    BottomEdge
///
///     LeftEdge    Column  RightEdge      Fill
template <>
struct Codec<Anchors> {
  static void Read(const YamlNode& node, Anchors& value, AssetReader& reader);
};

/// The transform of everything on a canvas: a rectangle that is tied to its parent's. y points up.
///
///     RectTransform: {anchors: TopEdge, position: [0, -10], size: [-40, 80]}
///
/// That is 80 high, 10 below the parent's top, and 40 narrower than the parent. Unless a template gives a `pivot`, it
/// lies between the anchors, which is the top centre here.
class RectTransform final : public Transform {
 public:
  void Describe(Fields& fields) override;
  void OnFieldsAnimated() override;

  Vector3 LocalPosition() const override;
  void SetLocalPosition(Vector3 position) override;

  Vector2 AnchorMin() const { return anchors_.Min; }
  Vector2 AnchorMax() const { return anchors_.Max; }
  /// The offsets and the pivot stay.
  void SetAnchors(Vector2 min, Vector2 max);

  /// The point of its rectangle that it is placed by, and that it turns and scales around.
  Vector2 Pivot() const { return pivot_.value_or((anchors_.Min + anchors_.Max) * 0.5f); }
  /// The anchored position stays, so the offsets change.
  void SetPivot(Vector2 pivot);

  /// From the anchors to the pivot.
  Vector2 AnchoredPosition() const { return anchoredPosition_; }
  void SetAnchoredPosition(Vector2 position) { Place(position, sizeDelta_); }
  /// How much larger it is than the space between its anchors.
  Vector2 SizeDelta() const { return sizeDelta_; }
  void SetSizeDelta(Vector2 size) { Place(anchoredPosition_, size); }

  /// From the lower anchor to its bottom left corner, and from the upper anchor to its top right one.
  Vector2 OffsetMin() const { return anchoredPosition_ - sizeDelta_ * Pivot(); }
  Vector2 OffsetMax() const { return anchoredPosition_ + sizeDelta_ * (1.0f - Pivot()); }
  void SetOffsets(Vector2 min, Vector2 max) { Place(min + (max - min) * Pivot(), max - min); }

  Vector2 Size() const;
  void SetSizeWithCurrentAnchors(Axis axis, float size);
  /// Anchors it to the parent's left or top edge, at that distance from it. The other axis stays as it is.
  void SetInsetAndSize(Axis axis, float inset, float size);
  /// Makes it cover its parent exactly.
  void FillParent();

  /// In its own space, whose origin is the pivot.
  Rect GetRect() const;
  /// Empty if the parent has no rectangle.
  Rect ParentRect() const;
  /// Bottom left, top left, top right, bottom right.
  std::array<Vector3, 4> WorldCorners() const;

 private:
  void OnCreated() override { knownRect_ = GetRect(); }
  void OnEnabled() override;
  void OnDisabled() override;
  void OnParentChanged() override { NotifyIfResized(); }

  /// The point of the parent's space that the anchored position counts from.
  Vector2 AnchorPoint() const;
  void Place(Vector2 anchoredPosition, Vector2 sizeDelta);
  void NotifyIfResized();

  Anchors anchors_;
  std::optional<Vector2> pivot_;
  Vector2 anchoredPosition_{0};
  Vector2 sizeDelta_{0};
  Rect knownRect_;  // the one that the object's components were last told of
};

/// Null if the object has a plain `Transform`.
RectTransform* FindRectTransform(const SceneMember& member);
/// Throws if the object has a plain `Transform`.
RectTransform& GetRectTransform(const SceneMember& member);

}  // namespace game
