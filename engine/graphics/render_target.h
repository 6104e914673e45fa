#pragma once

#include "engine/graphics/texture.h"

namespace game {

struct TargetSpec {
  bool operator==(const TargetSpec&) const = default;

  TextureSpec Texture;
  /// A depth and a stencil buffer besides the colours.
  bool HasDepth = false;
  /// More than 1 smooths edges. It is lowered to what the graphics processor can do.
  int Samples = 1;
};

/// A texture that can be drawn into.
class RenderTarget final : public Texture {
 public:
  ~RenderTarget() override;

  /// Gives it another size or format, which loses its pixels. Does nothing if it has that spec already.
  void Configure(const TargetSpec& spec);
  TargetSpec GetTargetSpec() const { return {Spec(), hasDepth_, samples_}; }

  // For `Graphics`.

  /// Makes its buffers, unless it has them.
  void PrepareFramebuffers();
  /// Makes OpenGL draw into it.
  void BindForDrawing();
  /// Makes OpenGL read from it.
  void BindForReading();
  /// This may bind other framebuffers.
  unsigned Prepare() override;

 private:
  void Release() override;

  bool hasDepth_ = false;
  int samples_ = 1;
  unsigned textureFramebuffer_ = 0;
  unsigned sampleFramebuffer_ = 0;  // with several samples, drawing goes here and is averaged into the texture
  unsigned buffers_[2] = {};        // the samples' colours, and the depth
  bool isTextureStale_ = false;
};

}  // namespace game
