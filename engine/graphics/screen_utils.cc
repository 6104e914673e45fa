/*
 * Measures the current screen in native and in drawn pixels, and lowers its resolution directly or
 * by density.
 */
#include "engine/graphics/screen_utils.h"

#include "engine/graphics/screen.h"
#include "engine/math/scalars.h"

namespace game::ScreenUtils {

int Width() { return CurrentScreen().Size().x; }

int Height() { return CurrentScreen().Size().y; }

int OrigWidth() { return CurrentScreen().NativeSize().x; }

int OrigHeight() { return CurrentScreen().NativeSize().y; }

float OrigDpi() { return CurrentScreen().NativeDpi(); }

float Dpi() {
  // With 400 dpi and 1440 native rows, drawing 720 rows gives 400 * 720 / 1440 = 200.
  return (OrigDpi() > 1 ? OrigDpi() : DEFAULT_DPI) * static_cast<float>(Height()) / static_cast<float>(OrigHeight());
}

void SetResolution(int width, int height) {
  Screen& screen = CurrentScreen();
  screen.SetResolution(glm::min(PixelSize(width, height), screen.NativeSize()));
}

void SetDpi(int targetDpi) {
  Vector2 size = CurrentScreen().NativeSize();
  // A target of 300 on a 400 dpi screen takes 1920 x 1080 to 1440 x 810.
  if (OrigDpi() > 1) size = static_cast<float>(targetDpi) * size / OrigDpi();
  SetResolution(RoundToInt(size.x), RoundToInt(size.y));
}

}  // namespace game::ScreenUtils
