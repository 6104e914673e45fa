#include "engine/canvas/sprite_atlas.h"

#include <algorithm>

#include "engine/scene/caster.h"

namespace game {
namespace {

/// Linear filtering reads two pixels along each axis. Much beyond that, it skips so many that edges look ragged.
constexpr float MAX_DENSITY = 2.4f;

Picture MakeWhitePixel() { return Picture({1, 1}, {255, 255, 255, 255}); }

Sprite* AsSprite(Texture* texture) { return static_cast<Sprite*>(Caster::To<Sprite>().Cast(texture)); }

/// Averages squares of `step` pixels a side, and repeats the outermost pixels once all around, so that filtering never
/// reaches a neighbour in the atlas.
Picture ReduceAndPad(const Picture& picture, int step, PixelSize paddedSize) {
  Picture result(paddedSize);
  if (step == 1) {  // most sprites, and the first time that a screen is drawn adds many
    for (int y = 0; y < paddedSize.y; ++y) {
      const Color32* from =
          &picture.Pixels[static_cast<size_t>(std::clamp(y - 1, 0, picture.Size.y - 1) * picture.Size.x)];
      Color32* to = &result.At(0, y);
      to[0] = from[0];
      to = std::copy_n(from, picture.Size.x, to + 1);
      *to = from[picture.Size.x - 1];
    }
    return result;
  }
  for (int y = 0; y < paddedSize.y; ++y) {
    for (int x = 0; x < paddedSize.x; ++x) {
      const glm::ivec2 first = glm::clamp(glm::ivec2(x - 1, y - 1), glm::ivec2(0), paddedSize - 3) * step;
      const glm::ivec2 end = glm::min(first + step, picture.Size);
      glm::ivec4 sum(0);
      for (int row = first.y; row < end.y; ++row) {
        for (int column = first.x; column < end.x; ++column) {
          const Color32 pixel = picture.At(column, row);
          sum += glm::ivec4(pixel.r, pixel.g, pixel.b, pixel.a);
        }
      }
      const int count = (end.x - first.x) * (end.y - first.y);
      const glm::vec<4, uint8_t> mean(count == 1 ? sum : (sum + count / 2) / count);
      result.At(x, y) = {mean.x, mean.y, mean.z, mean.w};
    }
  }
  return result;
}

}  // namespace

SpriteAtlas::SpriteAtlas() : texture_(CreateAsset<Texture>()), white_(CreateAsset<Texture>()) {
  texture_->Reset(TextureSpec{PixelSize(SIDE)});
  white_->Reset(MakeWhitePixel());
  StartOver();
}

void SpriteAtlas::StartOver() {
  texture_->DropWrites();
  shelves_.clear();
  ++generation_;
  hasOverflowed_ = false;
  const Vector2 white = Add(MakeWhitePixel(), 0)->Center();
  whiteUv_ = {white.x, white.y, 0, 0};
}

SpriteAtlas::Region SpriteAtlas::Find(Texture* texture, float density) {
  if (!texture) return {texture_.get(), whiteUv_};
  Sprite* sprite = AsSprite(texture);
  if (!sprite || sprite->IsCut() || sprite->Spec().Repeats ||
      std::max(sprite->Size().x, sprite->Size().y) > MAX_SPRITE_SIDE) {
    return FindOutside(texture);
  }

  int level = 0;
  for (; density > MAX_DENSITY && level + 1 < Sprite::LEVEL_COUNT; density /= 2) ++level;
  Sprite::AtlasEntry& entry = sprite->atlasEntries_[static_cast<size_t>(level)];
  if (entry.Generation != generation_) {
    entry = {generation_, Add(sprite->picture_, level)};
    hasOverflowed_ |= !entry.Uv;
  }
  return entry.Uv ? Region{texture_.get(), *entry.Uv} : Region{sprite};
}

SpriteAtlas::Region SpriteAtlas::FindOutside(Texture* texture) const {
  if (!texture) return {white_.get()};
  const Sprite* sprite = AsSprite(texture);
  if (!sprite || !sprite->IsCut()) return {texture};
  if (!sprite->source_) return {nullptr};
  // Half a pixel inwards, so that filtering doesn't reach its neighbours.
  const Rect& pixels = sprite->sourcePixels_;
  const Vector2 whole = sprite->source_->Size();
  return {sprite->source_.Get(), Rect::FromMinMax((pixels.Min() + 0.5f) / whole, (pixels.Max() - 0.5f) / whole)};
}

std::optional<Rect> SpriteAtlas::Add(const Picture& picture, int level) {
  const int step = 1 << level;
  const PixelSize paddedSize = (picture.Size + step - 1) / step + 2;
  const std::optional<glm::ivec2> corner = Allocate(paddedSize);
  if (!corner) return std::nullopt;
  texture_->Write(*corner, ReduceAndPad(picture, step, paddedSize));
  const Vector2 min = *corner + 1, size = Vector2(picture.Size) / static_cast<float>(step);
  return Rect::FromMinMax(min / float{SIDE}, (min + size) / float{SIDE});
}

std::optional<glm::ivec2> SpriteAtlas::Allocate(PixelSize size) {
  // Shelves come in steps of height, so that sprites of nearly the same height share one.
  const int height = (size.y + 7) / 8 * 8;
  const auto findShelf = [&](int maxHeight) {
    return std::ranges::find_if(shelves_, [&](const Shelf& candidate) {
      return candidate.Height >= height && candidate.Height <= maxHeight && candidate.UsedWidth + size.x <= SIDE;
    });
  };
  auto shelf = findShelf(height * 3 / 2);
  if (shelf == shelves_.end()) {
    const int bottom = shelves_.empty() ? 0 : shelves_.back().Bottom + shelves_.back().Height;
    // Where there is no room for a new shelf, the end of a much higher one will do.
    shelf = bottom + height <= SIDE ? shelves_.insert(shelf, {bottom, height, 0}) : findShelf(SIDE);
    if (shelf == shelves_.end()) return std::nullopt;
  }
  shelf->UsedWidth += size.x;
  return glm::ivec2(shelf->UsedWidth - size.x, shelf->Bottom);
}

}  // namespace game
