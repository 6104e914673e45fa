#pragma once

#include "engine/graphics/material.h"
#include "engine/graphics/render_target.h"

namespace game {

/// The shaders of `PostProcessing`, and a target of the screen's size that cameras can share.
///
///     PostProcessingRT:
///       finalPassShader: shaders/final_pass.shader
///       bloomColorGradingShader: shaders/bloom_extraction.shader
///       gaussianBlurShader: shaders/gaussian_blur.shader
///       boxBlurShader: shaders/box_blur.shader
class PostProcessingRT final : public Asset {
 public:
  void Describe(Fields& fields) override;

  /// Always the same object. It follows the screen when that has changed by more than 4 pixels, or after `MarkAsDirty`.
  RenderTarget& RT();
  void MarkAsDirty() { isDirty_ = true; }
  /// 0 before the first use.
  PixelSize Resolution() const { return renderTexture_ ? renderTexture_->Size() : PixelSize(0); }

  Ref<Shader> FinalPassShader;
  Ref<Shader> GaussianBlurShader;
  Ref<Shader> BoxBlurShader;
  Ref<Shader> BloomColorGradingShader;

 private:
  Owned<RenderTarget> renderTexture_;
  bool isDirty_ = true;
};

}  // namespace game
