/*
 * Builds a frame as a mesh of eight vertices, four on an outer and four on an inner rectangle,
 * each set with its own colour. The settings and margins place the two edges. Setters mark the
 * graphic dirty, and PopulateMesh later rebuilds the mesh from the current fields. An animation is
 * a tween that calls SetSettings with blended values at each step.
 */
#include "client/toolkit/effects/border_graphic.h"

#include <utility>

#include "engine/animation/tiny_tween.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/rect_transform.h"
#include "engine/math/scalars.h"

namespace game {

namespace {

BorderGraphicSettings InterpolateSettings(const BorderGraphicSettings& from, const BorderGraphicSettings& to, float t) {
  return {Lerp(from.OuterVertexColor, to.OuterVertexColor, t), Lerp(from.InnerVertexColor, to.InnerVertexColor, t),
          Lerp(from.OuterOffset, to.OuterOffset, t), Lerp(from.InnerOffset, to.InnerOffset, t)};
}

/// Moves the edges outwards by the offset and their margins, or with a direction of -1 inwards.
Rect MoveEdges(const Rect& rect, float offset, const SpriteBorder& margins, float direction) {
  // With an offset of 10 and a left margin of 20, a left edge at 0 moves to -30 for direction 1
  // and to 30 for direction -1.
  return Rect::FromMinMax(rect.Min() - (Vector2(margins.Left, margins.Bottom) + offset) * direction,
                          rect.Max() + (Vector2(margins.Right, margins.Top) + offset) * direction);
}

}  // namespace

void BorderGraphicSettings::Describe(Fields& fields) {
  fields.Add("outerVertexColor", OuterVertexColor);
  fields.Add("innerVertexColor", InnerVertexColor);
  fields.Add("outerOffset", OuterOffset);
  fields.Add("innerOffset", InnerOffset);
}

void BorderGraphic::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields.Add("sprite", sprite_);
  fields.Add("settings", settings_);
  fields.Add("outerLeft", outerMargins_.Left);
  fields.Add("outerRight", outerMargins_.Right);
  fields.Add("outerTop", outerMargins_.Top);
  fields.Add("outerBottom", outerMargins_.Bottom);
  fields.Add("innerLeft", innerMargins_.Left);
  fields.Add("innerRight", innerMargins_.Right);
  fields.Add("innerTop", innerMargins_.Top);
  fields.Add("innerBottom", innerMargins_.Bottom);
}

void BorderGraphic::SetSprite(Ref<Sprite> sprite) {
  // The exchange returns the former sprite, so setting the same one again costs no rebuild. A new
  // one changes the texture as well as the vertices, hence all is dirty.
  if (std::exchange(sprite_, sprite) != sprite) SetAllDirty();
}

void BorderGraphic::SetSettings(const BorderGraphicSettings& settings) {
  settings_ = settings;
  SetVerticesDirty();
}

void BorderGraphic::AnimateSettings(const BorderGraphicSettings& source, const BorderGraphicSettings& target,
                                    float duration, float delay) {
  // Takes copies of both settings, because the tween runs on after the caller's references may be
  // gone.
  const auto show = [this, source, target](float t) { SetSettings(InterpolateSettings(source, target, t)); };
  // Two running tweens would overwrite each other's settings.
  settingsTween_.Stop();
  settingsTween_ = Start(delay > 0 ? TinyTween::Tween(delay, duration, show, TinyTween::EaseOut)
                                   : TinyTween::Tween(duration, show, TinyTween::EaseOut));
}

void BorderGraphic::PopulateMesh(CanvasMesh& mesh) {
  const Rect rect = GetRectTransform(*this).GetRect();
  const Rect outer = MoveEdges(rect, settings_.OuterOffset, outerMargins_, 1);
  const Rect inner = MoveEdges(rect, settings_.InnerOffset, innerMargins_, -1);

  const auto addCorners = [&](const Rect& edge, Color color) {
    const Vector2 min = edge.Min(), max = edge.Max();
    // Goes from bottom left to top left, top right and bottom right. The indices below rely on
    // this order, and on the outer corners being added first, as 0 to 3, before the inner ones, as
    // 4 to 7.
    for (const Vector2 corner : {min, Vector2(min.x, max.y), max, Vector2(max.x, min.y)}) {
      // Inner corners are also measured against the outer rectangle, so the sprite spans the whole
      // frame: a corner 10 inside an outer width of 100 reads at 0.1.
      mesh.Vertices.push_back({corner, ToColor32(color), sprite_ ? GetCoordinate(outer, corner) : Vector2(0)});
    }
  };
  addCorners(outer, settings_.OuterVertexColor);
  addCorners(inner, settings_.InnerVertexColor);
  // Two triangles for each side: top, right, bottom, left. None joins three inner corners, which
  // leaves the centre empty.
  mesh.Indices = {5, 1, 2, 5, 2, 6, 6, 2, 3, 6, 3, 7, 7, 3, 0, 7, 0, 4, 4, 0, 1, 4, 1, 5};
}

}  // namespace game
