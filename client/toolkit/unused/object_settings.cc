/*
 * Places a rectangle by one of several modes, and can restore the placement that it captured. Both
 * go through `Place`, which writes the pivot, anchors and offsets together.
 */
#include "client/toolkit/unused/object_settings.h"

namespace game {

void RectTransformProfabSetting::CaptureDefault() {
  const RectTransform& rect = GetRectTransform(*this);
  default_ = {rect.Pivot(), rect.AnchorMin(), rect.AnchorMax(), rect.OffsetMin(), rect.OffsetMax()};
}

void RectTransformProfabSetting::Apply(const client::RectTransformProfabSettingData& data) {
  using Data = client::RectTransformProfabSettingData;
  const int mode = data.mode();
  if (mode >= Data::AlignedTopLeft && mode <= Data::AlignedBottomRight) {
    // The nine modes run row by row from the top left. The sixth, at distance 5, gives column 2
    // and row 1, so the point is (1, 0.5), the middle of the right edge. The row is flipped
    // because y points up.
    const int column = (mode - Data::AlignedTopLeft) % 3;
    const int row = (mode - Data::AlignedTopLeft) / 3;
    const Vector2 point = Vector2(column, 2 - row) * 0.5f;
    return Place({point, point, point});
  }

  // Starting from the default keeps the pivot, and the axis that isn't stretched, as they were. A
  // mode that is neither of the two single stretches fills both axes.
  Placement stretched = default_;
  const auto stretch = [&](Axis axis) {
    stretched.AnchorMin[axis] = stretched.OffsetMin[axis] = stretched.OffsetMax[axis] = 0;
    stretched.AnchorMax[axis] = 1;
  };
  if (mode != Data::StretchHeight) stretch(HORIZONTAL);
  if (mode != Data::StretchWidth) stretch(VERTICAL);
  Place(stretched);
}

void RectTransformProfabSetting::Place(const Placement& placement) {
  RectTransform& rect = GetRectTransform(*this);
  rect.SetPivot(placement.Pivot);  // first, because it moves the offsets
  rect.SetAnchors(placement.AnchorMin, placement.AnchorMax);
  rect.SetOffsets(placement.OffsetMin, placement.OffsetMax);
}

}  // namespace game
