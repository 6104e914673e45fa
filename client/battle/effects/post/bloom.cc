#include "client/battle/effects/post/bloom.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/assets/codecs.h"
#include "engine/graphics/graphics.h"
#include "engine/math/scalars.h"

namespace game {

namespace {

// The passes of the shader. Each is followed by its variants.
constexpr int PREFILTER_PASS = 0;  // one for each mode
constexpr int STEADY_PREFILTER_PASS = 3;
constexpr int DOWNSAMPLE_PASS = 6;  // then against flicker
constexpr int UPSAMPLE_PASS = 8;    // then in high quality
constexpr int COMBINE_PASS = 10;    // then in high quality

constexpr PropertyId BLOOM_BASE_TEXTURE = "_BaseTex";

}  // namespace

void Bloom::SettingsContainer::Describe(Fields& fields) {
  fields.Add("mode", Mode);
  fields.Add("treshold", Treshold);
  fields.Add("radius", Radius);
  fields.Add("intensity", Intensity);
  fields.Add("highQuality", HighQuality);
  fields.Add("antiFlicker", AntiFlicker);
  fields.Add("redShift", Shift.x);
  fields.Add("greenShift", Shift.y);
  fields.Add("blueShift", Shift.z);
  fields.Add("tonemapIntensity", TonemapIntensity);
  fields.Add("sampleScaleMultiplier", SampleScaleMultiplier);
  fields.Add("shader", Shader);
}

float Bloom::SettingsContainer::ThresholdLinear() const {
  const float gamma = std::max(Treshold, 0.0f);
  return gamma <= 0.04045f ? gamma / 12.92f : std::pow((gamma + 0.055f) / 1.055f, 2.4f);  // sRGB
}

void Bloom::Describe(Fields& fields) { fields.Add("data", data_); }

Bloom::Pyramid Bloom::PlanPyramid(int sourceHeight) const {
  const int height = std::max(data_.HighQuality ? sourceHeight : sourceHeight / 2, 1);
  const float levels = std::log2(static_cast<float>(height)) + data_.Radius - 8;
  const int rounded = RoundToInt(levels);
  return {std::clamp(rounded, 1, MAX_ITERATIONS),
          (levels + 0.5f - static_cast<float>(rounded)) * data_.SampleScaleMultiplier};
}

void Bloom::PrepareMaterial(const Pyramid& pyramid) {
  if (!cachedMaterial_ || cachedMaterial_->GetShader().Get() != data_.Shader.Get())
    cachedMaterial_ = Material::Create(data_.Shader);
  Properties& values = cachedMaterial_->Values();
  values.SetFloat("_Threshold", data_.ThresholdLinear());
  values.SetFloat("_Offset", data_.AntiFlicker && !data_.HighQuality ? -0.5f : 0);
  values.SetFloat("_SampleScale", pyramid.SampleScale);
  values.SetFloat("_Intensity", data_.Intensity);
  values.SetVector("_HUEShift", {data_.Shift, 0});
  values.SetFloat("_Tonemap", data_.TonemapIntensity);
}

void Bloom::OnImageFinished(RenderTarget& source, RenderTarget& destination) {
  Graphics& graphics = Graphics::Current();
  if (!data_.Shader) return graphics.Blit(&source, &destination);
  const Pyramid pyramid = PlanPyramid(source.Size().y);
  PrepareMaterial(pyramid);

  std::vector<RenderTarget*> drawn;
  const auto draw = [&](RenderTarget& from, PixelSize size, int pass) {
    drawn.push_back(&graphics.Borrow({{glm::max(size, 1)}}));
    graphics.Blit(&from, drawn.back(), cachedMaterial_.get(), pass);
  };
  draw(source, data_.HighQuality ? source.Size() : source.Size() / 2,
       (data_.AntiFlicker ? STEADY_PREFILTER_PASS : PREFILTER_PASS) + static_cast<int>(data_.Mode));
  for (int level = 0; level < pyramid.IterationCount; ++level) {
    draw(*drawn.back(), drawn.back()->Size() / 2, DOWNSAMPLE_PASS + (level == 0 && data_.AntiFlicker));
  }
  for (auto level = static_cast<size_t>(pyramid.IterationCount - 1); level > 0; --level) {
    cachedMaterial_->Values().SetTexture(BLOOM_BASE_TEXTURE, drawn[level]);
    draw(*drawn.back(), drawn[level]->Size(), UPSAMPLE_PASS + data_.HighQuality);
  }
  cachedMaterial_->Values().SetTexture(BLOOM_BASE_TEXTURE, &source);
  graphics.Blit(drawn.back(), &destination, cachedMaterial_.get(), COMBINE_PASS + data_.HighQuality);

  for (RenderTarget* target : drawn) graphics.GiveBack(*target);
}

}  // namespace game
