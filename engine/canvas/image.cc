/*
 * Turns a sprite, or a plain rectangle, into at most nine quads, and tells the layout how much
 * room the sprite wants. Each axis is cut into three slices by itself, and every pair of slices
 * that aren't empty becomes a quad. A changed field goes through `MarkChanged`, which marks either
 * the vertices alone or the layout too, and `PopulateMesh` later builds the quads from the fields
 * as they are then.
 */
#include "engine/canvas/image.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/assets/codecs.h"

namespace game {
namespace {

/// Where the three slices of an image begin and end along one axis. A slice may be empty.
struct SliceEdges {
  /// Leaves only what lies between two positions.
  void Crop(float low, float high) {
    // `FindUv` needs the edges as they were, while the loop overwrites them. With positions 0, 10,
    // 90, 100 and UVs 0, 0.2, 0.8, 1, cropping to 0..50 gives 0, 10, 50, 50, and the third UV
    // becomes 0.2 + 0.6 * 40 / 80 = 0.5.
    const SliceEdges whole = *this;
    for (size_t i = 0; i < 4; ++i) {
      Positions[i] = std::clamp(whole.Positions[i], low, high);
      // Edges that stay keep their UV, since two of them may share a position but not a UV.
      if (Positions[i] != whole.Positions[i]) Uvs[i] = whole.FindUv(Positions[i]);
    }
  }
  float FindUv(float position) const {
    for (size_t i = 0; i < 3; ++i) {
      if (IsEmpty(i) || position > Positions[i + 1]) continue;
      return glm::mix(Uvs[i], Uvs[i + 1], (position - Positions[i]) / (Positions[i + 1] - Positions[i]));
    }
    return 1;
  }
  // Written as a negation so that NaN counts as empty too.
  bool IsEmpty(size_t slice) const { return !(Positions[slice] < Positions[slice + 1]); }

  std::array<float, 4> Positions;
  std::array<float, 4> Uvs;
};

/// `border` is in the units of `nativeSize`, and is drawn at `scale`.
std::array<SliceEdges, 2> SliceRect(const Rect& rect, const SpriteBorder& border, Vector2 nativeSize, float scale) {
  // Both axes shrink alike, so that corners keep their shape.
  for (const Axis axis : {HORIZONTAL, VERTICAL}) {
    // A border of 40 in a width of 20 gets at most scale 0.5, so that the inner edges meet instead
    // of crossing.
    if (border.Sum()[axis] > 0) scale = std::min(scale, rect.Size()[axis] / border.Sum()[axis]);
  }
  const auto slice = [&](Axis axis, float low, float high) {
    const float min = rect.Min()[axis], max = rect.Max()[axis];
    // The UVs use the unscaled border, because the scale changes only how large it is drawn.
    return SliceEdges{{min, min + low * scale, max - high * scale, max},
                      {0, low / nativeSize[axis], 1 - high / nativeSize[axis], 1}};
  };
  return {slice(HORIZONTAL, border.Left, border.Right), slice(VERTICAL, border.Bottom, border.Top)};
}

float ClampFillAmount(float amount) { return amount > 0 ? std::min(amount, 1.0f) : 0; }

}  // namespace

void Image::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields.Add("sprite", sprite_);
  fields.Add("type", type_);
  fields.Add("borderScale", borderScale_);
  fields.Add("preserveAspect", preservesAspect_);
  fields.Add("fillMethod", fillMethod_);
  fields.Add("fillOrigin", fillOrigin_);
  fields.Add("fillAmount", fillAmount_);
  fields.Add("SetSprite", &Image::SetSprite);
  fields.Add("SetFillAmount", &Image::SetFillAmount);
}

void Image::SetSprite(Ref<Sprite> sprite) {
  // A destroyed sprite equals none, but it may still be on the screen.
  if (sprite == sprite_ && (sprite || !isMeshOfSprite_)) return;
  sprite_ = std::move(sprite);
  MarkChanged();
}

void Image::SetFillAmount(float amount) { Change(fillAmount_, ClampFillAmount(amount)); }

Vector2 Image::PreferredSize() const {
  if (!sprite_) return Vector2(0);
  return IsSliced() ? sprite_->Border().Sum() * borderScale_ : sprite_->NativeSize();
}

void Image::SetNativeSize() {
  if (sprite_) SetFixedSize(sprite_->NativeSize());
}

void Image::OnEnabled() {
  Graphic::OnEnabled();
  knownPreferredSize_ = PreferredSize();
}

void Image::MarkChanged() {
  const Vector2 size = PreferredSize();
  // Stores the new size and compares the old one. A new fill amount, for example, doesn't change
  // it and spares the layout a run.
  if (std::exchange(knownPreferredSize_, size) == size) {
    SetVerticesDirty();
  } else {
    SetAllDirty();
  }
}

Rect Image::GetDrawnRect() const {
  const RectTransform& transform = GetRectTransform(*this);
  const Rect rect = transform.GetRect();
  if (!preservesAspect_ || !sprite_ || IsSliced()) return rect;
  const Vector2 room = rect.Size() / sprite_->NativeSize();
  // A 50 by 50 sprite in 200 by 100 has room for 4 and 2 times its size, and is drawn at 2.
  const Vector2 size = sprite_->NativeSize() * std::min(room.x, room.y);
  return Rect::FromMinMax(-transform.Pivot() * size, (1.0f - transform.Pivot()) * size);
}

void Image::PopulateMesh(CanvasMesh& mesh) {
  isMeshOfSprite_ = static_cast<bool>(sprite_);
  const Rect rect = GetDrawnRect();
  if (!(rect.width > 0 && rect.height > 0)) return;
  // Without a border the outer slices are empty, and one quad with UVs from 0 to 1 remains.
  std::array<SliceEdges, 2> edges =
      IsSliced() ? SliceRect(rect, sprite_->Border(), sprite_->NativeSize(), std::max(borderScale_, 0.0f))
                 : SliceRect(rect, {}, Vector2(1), 1);
  if (type_ == Type::Filled && fillAmount_ != 1) {
    SliceEdges& filled = edges[fillMethod_ == FillMethod::Horizontal ? HORIZONTAL : VERTICAL];
    const float min = filled.Positions.front(), max = filled.Positions.back();
    // Clamped here as well, because the described field can be set without `SetFillAmount`. At 0
    // all edges coincide and no quad is made.
    const float length = (max - min) * ClampFillAmount(fillAmount_);
    fillOrigin_ == 0 ? filled.Crop(min, min + length) : filled.Crop(max - length, max);
  }
  const SliceEdges &x = edges[HORIZONTAL], &y = edges[VERTICAL];
  const Color32 color = ToColor32(GetColor());
  const auto vertex = [&](size_t column, size_t row) {
    return CanvasVertex{{x.Positions[column], y.Positions[row]}, color, {x.Uvs[column], y.Uvs[row]}};
  };
  for (size_t row = 0; row < 3; ++row) {
    for (size_t column = 0; column < 3; ++column) {
      if (x.IsEmpty(column) || y.IsEmpty(row)) continue;
      mesh.AddQuad(vertex(column, row), vertex(column, row + 1), vertex(column + 1, row + 1), vertex(column + 1, row));
    }
  }
}

}  // namespace game
