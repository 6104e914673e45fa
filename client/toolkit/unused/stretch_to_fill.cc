#include "client/toolkit/unused/stretch_to_fill.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"

namespace game {

void StretchToFill::Fit() {
  const Ref<Image> image = GetComponent<Image>();
  image->SetPreserveAspect(true);
  RectTransform& rect = GetRectTransform(*this);
  const Vector2 parent = rect.ParentRect().Size(), picture = image->PreferredSize();
  if (std::min({parent.x, parent.y, picture.x, picture.y}) <= 0) return;

  const Vector2 size = picture * std::max(parent.x / picture.x, parent.y / picture.y);
  const Vector2 anchorSpan = rect.AnchorMax() - rect.AnchorMin();
  const Vector2 overhang = size - parent * anchorSpan;
  Vector2 alignment(0.5f);
  for (const Axis axis : {HORIZONTAL, VERTICAL}) {
    if (std::abs(anchorSpan[axis]) < 1e-6f) alignment[axis] = rect.AnchorMin()[axis];
  }
  rect.SetOffsets(-overhang * alignment, overhang * (1.0f - alignment));
  Destroy();
}

}  // namespace game
