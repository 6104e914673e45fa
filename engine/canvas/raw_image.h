#pragma once

#include "engine/canvas/graphic.h"

namespace game {

/// Shows any texture, such as a camera's render target.
///
///     RawImage: {texture: patterns/stripes.svg, uvRect: [0, 0, 8, 2]}
class RawImage final : public Graphic {
 public:
  void Describe(Fields& fields) override;

  const Ref<Texture>& GetTexture() const { return texture_; }
  void SetTexture(Ref<Texture> texture);
  /// The part of the texture that it shows. Beyond 0 to 1 it tiles, if the texture repeats.
  const Rect& UvRect() const { return uvRect_; }
  void SetUvRect(const Rect& rect);

  /// One canvas unit for each pixel that it shows.
  void SetNativeSize() override;
  Texture* MainTexture() const override { return texture_.Get(); }

 private:
  void PopulateMesh(CanvasMesh& mesh) override;

  Ref<Texture> texture_;
  Rect uvRect_{0, 0, 1, 1};
};

}  // namespace game
