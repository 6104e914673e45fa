/*
 * Makes sprites of two kinds: those that own a picture, and cuts that point at pixels of another
 * texture. An empty picture_ marks a cut, and counting and preparing are passed on to its source
 * while that exists. An owned picture reaches the sprite's own texture only at the first Prepare.
 */
#include "engine/canvas/sprite.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/canvas/sprite_atlas.h"

namespace game {

Owned<Sprite> Sprite::Create(Picture picture, const Options& options) {
  // Written as a negation so that NaN is refused too.
  if (!(options.PixelsPerUnit > 0)) throw std::invalid_argument("[Sprite] Pixels per unit must be above 0.");
  Owned<Sprite> sprite = CreateAsset<Sprite>();
  sprite->Reset({picture.Size, TextureSpec::Format::Color, TextureSpec::Filter::Mipmaps, options.Repeats});
  sprite->nativeSize_ = Vector2(picture.Size) / options.PixelsPerUnit;
  sprite->border_ = options.Border;
  sprite->picture_ = std::move(picture);
  return sprite;
}

Owned<Sprite> Sprite::Cut(Texture& texture, const Rect& pixels, float pixelsPerUnit) {
  if (!(pixelsPerUnit > 0)) throw std::invalid_argument("[Sprite] Pixels per unit must be above 0.");
  const Vector2 whole = texture.Size();
  if (!(pixels.x >= 0 && pixels.y >= 0 && pixels.width >= 1 && pixels.height >= 1 && pixels.Max().x <= whole.x &&
        pixels.Max().y <= whole.y)) {
    throw std::invalid_argument("[Sprite] The rectangle is empty, or not inside the texture.");
  }
  Owned<Sprite> sprite = CreateAsset<Sprite>();
  sprite->Reset(TextureSpec{PixelSize(pixels.Size())});
  sprite->nativeSize_ = pixels.Size() / pixelsPerUnit;
  sprite->source_ = &texture;
  sprite->sourcePixels_ = pixels;
  // A cut of a cut points straight at the outer one's source, so the offsets add up: (10, 20)
  // inside a cut at (100, 50) reads from (110, 70).
  if (const auto* outer = dynamic_cast<const Sprite*>(&texture); outer && outer->IsCut()) {
    sprite->source_ = outer->source_;
    sprite->sourcePixels_.x += outer->sourcePixels_.x;
    sprite->sourcePixels_.y += outer->sourcePixels_.y;
  }
  return sprite;
}

int64_t Sprite::CountMissingPixels() const {
  if (source_) return source_->CountMissingPixels();
  // Before the first Prepare nothing has been written, so the whole picture counts, such as 9216
  // for 96 by 96.
  return IsCut() || isWritten_ ? Texture::CountMissingPixels() : int64_t{Size().x} * Size().y;
}

unsigned Sprite::Prepare() {
  if (source_) return source_->Prepare();
  // Most sprites are only ever drawn from the atlas, and never need a texture of their own.
  if (!IsCut() && !std::exchange(isWritten_, true)) {
    // Those that the atlas never takes (see `SpriteAtlas::Find`) need their pixels only here. One pixel stays, because
    // a cut has none.
    const bool isAlwaysOutside = Spec().Repeats || std::max(Size().x, Size().y) > SpriteAtlas::MAX_SPRITE_SIDE;
    // The others keep their picture, because the atlas reads it again for each level and after it
    // starts over.
    Write({0, 0}, isAlwaysOutside ? std::exchange(picture_, Picture(PixelSize(1))) : picture_);
  }
  return Texture::Prepare();
}

}  // namespace game
