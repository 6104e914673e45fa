// A sprite is an `.svg` file. Its width and height are its size in canvas units, and two attributes are ours:
//
//     <svg xmlns="http://www.w3.org/2000/svg" width="96" height="96" data-border="26">
//
//     data-border    the edges that keep their size when it is sliced: "all", "horizontal vertical" or
//                    "left bottom right top"
//     data-repeats   "true" for a pattern that tiles where texture coordinates go beyond 0 to 1
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <utility>

#include "engine/graphics/texture.h"
#include "engine/math/rect.h"

namespace game {

/// In canvas units.
struct SpriteBorder {
  bool operator==(const SpriteBorder&) const = default;

  /// What the opposite edges take together.
  Vector2 Sum() const { return {Left + Right, Bottom + Top}; }

  float Left = 0, Bottom = 0, Right = 0, Top = 0;
};

/// A picture with a size in canvas units. A graphic's texture coordinates go from 0 to 1 across it, wherever its pixels
/// are kept. Materials can use it like any other texture.
class Sprite final : public Texture {
 public:
  struct Options {
    float PixelsPerUnit = 1;
    SpriteBorder Border = {};
    bool Repeats = false;
  };

  /// The picture's colours have to be premultiplied, as those from `Graphics::ReadPixels` are. Throws if it is empty.
  static Owned<Sprite> Create(Picture picture, const Options& options);
  static Owned<Sprite> Create(Picture picture) { return Create(std::move(picture), Options()); }
  /// A rectangle of a texture, in its pixels. It shows whatever the texture holds at the time, and nothing once the
  /// texture is destroyed. A material gets the whole texture.
  static Owned<Sprite> Cut(Texture& texture, const Rect& pixels, float pixelsPerUnit = 1);

  /// In canvas units. `Size` is in pixels.
  Vector2 NativeSize() const { return nativeSize_; }
  float Aspect() const { return nativeSize_.x / nativeSize_.y; }
  const SpriteBorder& Border() const { return border_; }

  int64_t CountMissingPixels() const override;
  unsigned Prepare() override;

 private:
  friend class SpriteAtlas;

  /// The full resolution, a half, a quarter and an eighth.
  static constexpr int LEVEL_COUNT = 4;
  struct AtlasEntry {
    uint32_t Generation = 0;  // the entry counts only in this generation of the atlas
    std::optional<Rect> Uv;   // none if there was no room
  };

  bool IsCut() const { return picture_.Pixels.empty(); }

  Picture picture_;
  Ref<Texture> source_;
  Rect sourcePixels_;
  Vector2 nativeSize_{1};
  SpriteBorder border_;
  std::array<AtlasEntry, LEVEL_COUNT> atlasEntries_;
  bool isWritten_ = false;
};

}  // namespace game
