#include "client/toolkit/effects/multi_image_fill.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "engine/assets/codecs.h"
#include "engine/canvas/rect_transform.h"
#include "engine/math/scalars.h"

namespace game {

namespace {

/// Where an image starts and ends in its parent, by its anchors and offsets.
std::pair<float, float> GetSpanInParent(const Image& image, Axis axis) {
  const RectTransform& rect = GetRectTransform(image);
  const Vector2 parentSize = rect.ParentRect().Size();
  return {(rect.AnchorMin() * parentSize + rect.OffsetMin())[axis],
          (rect.AnchorMax() * parentSize + rect.OffsetMax())[axis]};
}

}  // namespace

void MultiImageFill::Describe(Fields& fields) {
  fields.Add("images", images_);
  fields.Add("fillMethod", fillMethod_);
  fields.Add("fillOrigin", fillOrigin_);
  fields.Add("fillAmount", fillAmount_);
  fields.Add("SetFillAmount", &MultiImageFill::SetFillAmount);
}

void MultiImageFill::SetFillMethod(FillMethodType method) {
  fillMethod_ = method;
  UpdateVisuals();
}

void MultiImageFill::SetFillOrigin(FillOriginType origin) {
  fillOrigin_ = origin;
  UpdateVisuals();
}

void MultiImageFill::SetFillAmount(float amount) {
  amount = Clamp01(amount);
  if (std::exchange(fillAmount_, amount) != amount) UpdateVisuals();
}

void MultiImageFill::UpdateVisuals() {
  const Axis axis = fillMethod_ == FillMethodType::Horizontal ? HORIZONTAL : VERTICAL;
  const bool isFromHighEnd = fillOrigin_ == FillOriginType::Right || fillOrigin_ == FillOriginType::Top;

  float low = std::numeric_limits<float>::max(), high = -low;
  for (const Ref<Image>& image : images_) {
    if (!image) continue;
    const auto [start, end] = GetSpanInParent(*image, axis);
    low = std::min(low, start);
    high = std::max(high, end);
  }

  for (const Ref<Image>& image : images_) {
    if (!image) continue;
    const auto [start, end] = GetSpanInParent(*image, axis);
    const float filled = (high - low) * fillAmount_ - (isFromHighEnd ? high - end : start - low);
    const bool isMirrored = image->GetTransform().LocalScale()[axis] < 0;
    image->SetType(Image::Type::Filled);
    image->SetFillMethod(fillMethod_);
    image->SetFillOrigin(isFromHighEnd != isMirrored ? 1 : 0);
    image->SetFillAmount(end > start ? filled / (end - start) : 0);
  }
}

}  // namespace game
