/*
 * Scales a canvas by the screen's physical width, on top of the ordinary canvas scaling.
 */
#include "client/toolkit/unused/fixed_canvas_scaler.h"

#include "engine/assets/codecs.h"
#include "engine/graphics/screen_utils.h"
#include "engine/math/scalars.h"

namespace game {

void FixedCanvasScaler::Describe(Fields& fields) {
  CanvasScaler::Describe(fields);
  fields.Add("scale", scale_);
  fields.Add("minimumWidth", minimumWidth_);
  fields.Add("maximumWidth", maximumWidth_);
}

float FixedCanvasScaler::GetPhysicalScale() const {
  // Equal widths would make the division below one by zero. With a scale of 0.8 between 4.5 and
  // 9.4 inches, a screen of 6.95 inches is halfway and gets 0.9.
  if (minimumWidth_ == maximumWidth_) return 1;
  const float inches = ScreenUtils::PixelsToInch(static_cast<float>(ScreenUtils::Width()));
  return Lerp(1.0f, scale_, (inches - minimumWidth_) / (maximumWidth_ - minimumWidth_));
}

}  // namespace game
