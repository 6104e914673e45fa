/*
 * Sets an object's own size during layout, either from what its components ask for or from a fixed
 * ratio of width to height.
 */
#include "engine/canvas/fitters.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/codecs.h"

namespace game {

void ContentSizeFitter::Describe(Fields& fields) {
  fields.Add("width", fits_[HORIZONTAL]);
  fields.Add("height", fits_[VERTICAL]);
}

void ContentSizeFitter::Arrange(Axis axis) {
  if (fits_[axis] == Fit::None) return;
  const LayoutSizes sizes = GetLayoutSizes(*this, axis);
  GetRectTransform(*this).SetSizeWithCurrentAnchors(axis, fits_[axis] == Fit::Min ? sizes.Min : sizes.Preferred);
}

void AspectRatioFitter::Describe(Fields& fields) {
  fields.Add("mode", mode_);
  fields.Add("aspectRatio", aspectRatio_);
}

void AspectRatioFitter::Arrange(Axis) {
  // The negated comparison also turns away NaN, which would otherwise spread into the size.
  if (!(aspectRatio_ > 0) || std::isinf(aspectRatio_)) return;  // from a picture without a size
  RectTransform& rect = GetRectTransform(*this);
  if (mode_ == Mode::WidthControlsHeight) return rect.SetSizeWithCurrentAnchors(VERTICAL, rect.Size().x / aspectRatio_);
  if (mode_ == Mode::HeightControlsWidth)
    return rect.SetSizeWithCurrentAnchors(HORIZONTAL, rect.Size().y * aspectRatio_);

  // With these anchors it is resized with its parent, which runs this again.
  rect.SetAnchors(Vector2(0), Vector2(1));
  rect.SetAnchoredPosition(Vector2(0));
  const Vector2 parent = rect.ParentRect().Size();
  // Both values are heights. With a ratio of 2 in a parent of 400 by 300 they are 200 and 300, so
  // fitting gives 400 by 200 and enveloping 600 by 300. The parent's size is taken off because the
  // anchors already span it.
  const auto [fitting, covering] = std::minmax({parent.x / aspectRatio_, parent.y});
  rect.SetSizeDelta(Vector2(aspectRatio_, 1) * (mode_ == Mode::FitInParent ? fitting : covering) - parent);
}

}  // namespace game
