#include "client/battle/effects/post/post_processing_rt.h"

#include <utility>

#include "engine/assets/codecs.h"
#include "engine/graphics/screen.h"

namespace game {

namespace {

constexpr float IGNORED_RESIZE_PIXELS = 4;

}  // namespace

void PostProcessingRT::Describe(Fields& fields) {
  fields.Add("finalPassShader", FinalPassShader);
  fields.Add("gaussianBlurShader", GaussianBlurShader);
  fields.Add("boxBlurShader", BoxBlurShader);
  fields.Add("bloomColorGradingShader", BloomColorGradingShader);
}

RenderTarget& PostProcessingRT::RT() {
  if (!renderTexture_) renderTexture_ = CreateAsset<RenderTarget>();
  const PixelSize screen = CurrentScreen().Size();
  if (std::exchange(isDirty_, false) || glm::length(Vector2(screen - Resolution())) > IGNORED_RESIZE_PIXELS) {
    renderTexture_->Configure({.Texture = {.Size = screen}, .HasDepth = true});
  }
  return *renderTexture_;
}

}  // namespace game
