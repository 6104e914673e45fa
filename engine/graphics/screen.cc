/*
 * Derives the size that is drawn at from the window's own size and a ratio, and signals when the
 * result changes.
 */
#include "engine/graphics/screen.h"

#include <utility>

#include "engine/app/app.h"

namespace game {

void Screen::SetResolution(PixelSize size) {
  scale_ = Vector2(size) / Vector2(options_.Size);
  ApplyScale();
}

void Screen::SetNativeSize(PixelSize size) {
  if (size.x <= 0 || size.y <= 0) return;  // some systems report that for a minimised window
  options_.Size = size;
  ApplyScale();
}

void Screen::ApplyScale() {
  // A small ratio could round an axis to 0, by which `Aspect` would divide.
  const PixelSize size = glm::max(PixelSize(glm::round(Vector2(options_.Size) * scale_)), 1);
  if (std::exchange(size_, size) != size) Resized.RaiseGuarded("Resized");
}

Screen& CurrentScreen() { return App::Current().GetScreen(); }

}  // namespace game
