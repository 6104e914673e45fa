#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/color.h"
#include "engine/math/screen_space.h"

namespace game {

/// Pixels in main memory. Rows count from the bottom, as on the screen and in textures.
struct Picture {
  Picture() = default;
  explicit Picture(PixelSize size, Color32 fill = {})
      : Size(size), Pixels(static_cast<size_t>(size.x) * static_cast<size_t>(size.y), fill) {}

  Color32& At(int x, int y) { return Pixels[static_cast<size_t>(y * Size.x + x)]; }
  Color32 At(int x, int y) const { return Pixels[static_cast<size_t>(y * Size.x + x)]; }

  PixelSize Size{0};
  std::vector<Color32> Pixels;
};

std::string EncodePng(const Picture& picture);
/// Throws if the bytes are no PNG, or one of more than 8192 pixels a side.
Picture DecodePng(std::string_view bytes);

/// Multiplies the colours by their opacity. Textures hold such colours, so that filtering leaves no dark fringes.
void Premultiply(Picture* picture);

}  // namespace game
