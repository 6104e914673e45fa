#include "client/battle/effects/post/post_processing.h"

#include <algorithm>

#include "base/log.h"
#include "client/battle/effects/material_uniforms.h"
#include "client/battle/effects/post/helper_cameras.h"
#include "client/battle/effects/post/post_processing_rt.h"
#include "client/platform/settings/game_settings.h"
#include "client/platform/settings/quality_settings.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/graphic.h"
#include "engine/core/clock.h"
#include "engine/graphics/graphics.h"

namespace game {

namespace {

struct FrostedGlasses {
  int Shown = 0;
};

Owned<Material> MakeMaterialIfAny(const Ref<Shader>& shader) { return shader ? Material::Create(shader) : nullptr; }

}  // namespace

void PostProcessing::Describe(Fields& fields) {
  fields.Add("postProcessingRT", postProcessingRT_);
  fields.Add("distortCamera", distortCamera_);
  fields.Add("vignette", vignette_);
  fields.Add("vignetteAmount", vignetteAmount_);
  fields.Add("colorGradingLUT", colorGradingLUT_);
  fields.Add("isBloomEnabled", isBloomEnabled_);
  fields.Add("brightnessContrastLUT", brightnessContrastLUT_);
  fields.Add("blurResolution", blurResolution_);
  fields.Add("blurPasses", blurPasses_);
  fields.Add("bloomIntensity", bloomIntensity_);
  fields.Add("bloomBlurAmount", bloomBlurAmount_);
  fields.Add("frostedGlassBlurAmount", frostedGlassBlurAmount_);
}

bool PostProcessing::UseBloom() const {
  return isBloomEnabled_ && GameSettings::Get<PostEffectsSetting>().PostEffectsEnabled();
}

void PostProcessing::OnStart() {
  GameSettings::Get<PostEffectsSetting>().QualityChanged.Subscribe<&PostProcessing::OnQualityChanged>(this);
  SetEnabled(UseBloom());
}

void PostProcessing::OnEnabled() {
  SetDistortEnabled(true);
  RefreshBloom();
}

void PostProcessing::OnDisabled() {
  SetDistortEnabled(false);
  RefreshBloom();
}

void PostProcessing::OnQualityChanged() {
  if (UseBloom()) SetEnabled(true);
  RefreshBloom();
}

void PostProcessing::SetBloomEnabled(bool isEnabled) {
  isBloomEnabled_ = isEnabled;
  RefreshBloom();
}

void PostProcessing::SetDistortEnabled(bool isEnabled) {
  if (distortCamera_) distortCamera_->SetActive(isEnabled);
}

void PostProcessing::RefreshBloom() {
  const bool isOn = IsActiveAndEnabled() && UseBloom();
  Graphics::Current().Globals().SetKeyword(GlobalShaderKeyword, isOn);
  if (isOn) return;
  // This also empties the global texture, so that frosted glass falls back to its replacement.
  frostedGlassRenderTexture_.reset();
  bloomRenderTexture_.reset();
}

bool PostProcessing::MakeMaterials() {
  if (finalPassMtl_) return true;
  if (!postProcessingRT_) {
    Log::Warning("{}camera.targetTexture and postProcessingRT are null. Disabling component.", LogFlag());
  } else if (!postProcessingRT_->FinalPassShader) {
    Log::Error("{}finalPassMtl is null.", LogFlag());
  } else {
    finalPassMtl_ = Material::Create(postProcessingRT_->FinalPassShader);
    brightnessContrastMaterial_ = MakeMaterialIfAny(postProcessingRT_->BloomColorGradingShader);
    gaussianBlurMaterial_ = MakeMaterialIfAny(postProcessingRT_->GaussianBlurShader);
    boxBlurMaterial_ = MakeMaterialIfAny(postProcessingRT_->BoxBlurShader);
    UpdateSettings();
    return true;
  }
  SetEnabled(false);
  return false;
}

void PostProcessing::UpdateSettings() {
  Properties& values = finalPassMtl_->Values();
  values.SetTexture(MaterialUniforms::Vignette, vignette_);
  values.SetFloat(MaterialUniforms::VignetteAmount, vignetteAmount_);
  values.SetTexture(MaterialUniforms::ColorGradingLUT, colorGradingLUT_);
  values.SetKeyword("GRADED", static_cast<bool>(colorGradingLUT_));
}

void PostProcessing::OnImageFinished(RenderTarget& source, RenderTarget& destination) {
  Graphics& graphics = Graphics::Current();
  if (!MakeMaterials()) return graphics.Blit(&source, &destination);

  // The two blurs take turns. One that has no picture of the last frames can't wait for its turn.
  if (UseBloom() && graphics.IsDrawing()) {
    const bool isStale = std::exchange(lastBlurFrame_, Time().FrameCount()) + 1 != Time().FrameCount();
    renderFrostedGlass_ = !renderFrostedGlass_;
    if (!FrostedGlass::IsWanted()) {
      frostedGlassRenderTexture_.reset();
    } else if (renderFrostedGlass_ || isStale || !frostedGlassRenderTexture_) {
      UpdateFrostedGlass(source);
    }
    if (!renderFrostedGlass_ || isStale || !bloomRenderTexture_) UpdateBloom(source);
  }
  graphics.Blit(&source, &destination, finalPassMtl_.get());
}

void PostProcessing::UpdateFrostedGlass(RenderTarget& source) {
  RenderTarget& texture = PrepareBlurTexture(frostedGlassRenderTexture_);
  Graphics::Current().Globals().SetTexture(MaterialUniforms::FrostedGlassTexture, &texture);
  Graphics::Current().Blit(&source, &texture);
  Blur(texture, boxBlurMaterial_.get(), frostedGlassBlurAmount_);
}

void PostProcessing::UpdateBloom(RenderTarget& source) {
  RenderTarget& texture = PrepareBlurTexture(bloomRenderTexture_);
  finalPassMtl_->Values().SetTexture(MaterialUniforms::BloomTexture, &texture);
  if (brightnessContrastMaterial_) {
    brightnessContrastMaterial_->Values().SetTexture(MaterialUniforms::ColorGradingLUT, brightnessContrastLUT_);
    brightnessContrastMaterial_->Values().SetFloat(MaterialUniforms::BloomIntensity, bloomIntensity_);
  }
  Graphics::Current().Blit(&source, &texture, brightnessContrastMaterial_.get());
  Blur(texture, gaussianBlurMaterial_.get(), bloomBlurAmount_);
}

RenderTarget& PostProcessing::PrepareBlurTexture(Owned<RenderTarget>& texture) const {
  if (!texture) texture = CreateAsset<RenderTarget>();
  texture->Configure({{PixelSize(std::max(blurResolution_, 1))}});
  return *texture;
}

void PostProcessing::Blur(RenderTarget& texture, Material* blur, float amount) const {
  if (!blur) return;
  Graphics& graphics = Graphics::Current();
  RenderTarget& between = graphics.Borrow(texture.GetTargetSpec());
  for (int pass = 1; pass <= blurPasses_; ++pass) {
    blur->Values().SetFloat(MaterialUniforms::BlurAmount, static_cast<float>(pass) * amount);
    graphics.Blit(&texture, &between, blur, 0);
    graphics.Blit(&between, &texture, blur, 1);
  }
  graphics.GiveBack(between);
}

bool FrostedGlass::IsWanted() { return App::Current().Global<FrostedGlasses>().Shown > 0; }

void FrostedGlass::OnEnabled() {
  ++App::Current().Global<FrostedGlasses>().Shown;
  ShowIfPossible();
}

void FrostedGlass::OnDisabled() { --App::Current().Global<FrostedGlasses>().Shown; }

void FrostedGlass::ShowIfPossible() {
  // With bloom, the camera makes the picture in the same frame, before the canvases are drawn.
  const Properties& globals = Graphics::Current().Globals();
  GetComponent<Graphic>()->SetEnabled(globals.HasKeyword(PostProcessing::GlobalShaderKeyword) ||
                                      globals.GetTexture(MaterialUniforms::FrostedGlassTexture));
}

}  // namespace game
