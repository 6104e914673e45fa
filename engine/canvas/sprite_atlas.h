#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/canvas/sprite.h"

namespace game {

/// One texture that holds the sprites which canvases have drawn, so that they need no draw call each.
///
/// It has no mipmaps, which would blur and cost time in every pixel. Instead, a sprite that is drawn small is added
/// again at a lower resolution. Nothing is ever taken out: when it is full it starts over, and the canvases add what
/// they still show.
class SpriteAtlas {
 public:
  static constexpr int SIDE = 2048;
  /// Larger sprites are drawn from their own textures.
  static constexpr int MAX_SPRITE_SIDE = 512;

  /// A part of a texture. A null texture has been destroyed.
  struct Region {
    Texture* Holder;
    Rect Uv{0, 0, 1, 1};
  };

  SpriteAtlas();

  /// Where to read a texture from, if that many of its pixels lie along one pixel of the screen. That is the atlas for
  /// most sprites, and else the texture itself. Null is white.
  Region Find(Texture* texture, float density);
  /// The same, but never in the atlas.
  Region FindOutside(Texture* texture) const;

  /// Whether a sprite has found no room, for the first time since it started over.
  bool HasOverflowed() const { return hasOverflowed_; }
  /// Stops it from reporting the sprites that have found no room so far.
  void AcceptOverflow() { hasOverflowed_ = false; }
  void StartOver();
  /// Grows when it starts over, which makes all regions invalid.
  uint32_t Generation() const { return generation_; }

 private:
  /// A row that is filled from the left.
  struct Shelf {
    int Bottom, Height, UsedWidth;
  };

  std::optional<Rect> Add(const Picture& picture, int level);
  std::optional<glm::ivec2> Allocate(PixelSize size);

  Owned<Texture> texture_;
  Owned<Texture> white_;
  std::vector<Shelf> shelves_;
  Rect whiteUv_;
  uint32_t generation_ = 0;
  bool hasOverflowed_ = false;
};

}  // namespace game
