#pragma once

#include "engine/canvas/graphic.h"

namespace game {

/// Shows any texture, such as a camera's render target.
///
///     RawImage: {texture: patterns/stripes.svg, uvRect: [0, 0, 8, 2]}    # beyond 0 to 1 a repeating texture tiles
class RawImage final : public Graphic {
 public:
  void Describe(Fields& fields) override;

  const Ref<Texture>& GetTexture() const { return texture_; }
  void SetTexture(Ref<Texture> texture);

  /// One canvas unit for each pixel that it shows.
  void SetNativeSize() override;
  Texture* MainTexture() const override { return texture_.Get(); }

 private:
  void PopulateMesh(CanvasMesh& mesh) override;

  Ref<Texture> texture_;
  Rect uvRect_{0, 0, 1, 1};
};

}  // namespace game
