/*
 * Turns the size of the screen into a canvas scale, and has the canvas beside it fit at once when
 * enabled.
 */
#include "engine/canvas/canvas_scaler.h"

#include <algorithm>

#include "engine/assets/codecs.h"
#include "engine/canvas/canvas.h"

namespace game {

void CanvasScaler::Describe(Fields& fields) { fields.Add("referenceResolution", referenceResolution_); }

float CanvasScaler::ComputeScaleFactor(Vector2 screenSize) const {
  const Vector2 factors = screenSize / referenceResolution_;
  // 1920 by 1440 gives 1.5 and 2, so 1.5 is used.
  return std::min(factors.x, factors.y);
}

void CanvasScaler::OnEnabled() {
  if (const Ref<Canvas> canvas = GetComponent<Canvas>()) canvas->FitToScreen();
}

}  // namespace game
