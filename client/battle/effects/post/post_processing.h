// The last steps on a camera's picture: distortion, bloom, vignette and colour grading. While there is a
// `FrostedGlass`, it also keeps a blurred copy for that. It follows the player's setting for post effects.
//
//     PostProcessing:
//       postProcessingRT: post.yaml
//       distortCamera: Distortion           # optional
//       vignette: vignette.svg              # the picture is multiplied by it, as far as the amount says
//       vignetteAmount: 0.35
//       colorGradingLUT: grading.svg        # from left to right, what each channel becomes from 0 to 1
//       isBloomEnabled: true
//       brightnessContrastLUT: glow.svg     # from left to right, how much each brightness blooms
//       bloomIntensity: 0.25
//       blurResolution: 256
//       blurPasses: 3
//       bloomBlurAmount: 0.5
//       frostedGlassBlurAmount: 1
//
// It never changes the camera's target, so it works at any render scale and on the shared target alike.
#pragma once

#include "engine/effects/scene_behaviour_cached.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/material.h"
#include "engine/graphics/render_target.h"

namespace game {

class DistortController;
class PostProcessingRT;

class PostProcessing final : public SceneBehaviourCached, public IImageEffect {
 public:
  static constexpr PropertyId GlobalShaderKeyword = "_BLOOM";

  void Describe(Fields& fields) override;

  bool UseBloom() const;
  void SetBloomEnabled(bool isEnabled);
  void SetDistortEnabled(bool isEnabled);

  void OnImageFinished(RenderTarget& source, RenderTarget& destination) override;

 private:
  void OnStart() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnQualityChanged();
  void RefreshBloom();
  /// False if it can't work, and has disabled itself.
  bool MakeMaterials();
  void UpdateSettings();
  void UpdateBloom(RenderTarget& source);
  void UpdateFrostedGlass(RenderTarget& source);
  RenderTarget& PrepareBlurTexture(Owned<RenderTarget>& texture) const;
  void Blur(RenderTarget& texture, Material* blur, float amount) const;

  Ref<PostProcessingRT> postProcessingRT_;
  Ref<DistortController> distortCamera_;
  Ref<Texture> vignette_;
  float vignetteAmount_ = 0.35f;
  Ref<Texture> colorGradingLUT_;
  bool isBloomEnabled_ = true;
  Ref<Texture> brightnessContrastLUT_;
  int blurResolution_ = 256;
  int blurPasses_ = 3;
  float bloomIntensity_ = 0.25f;
  float bloomBlurAmount_ = 0.5f;
  float frostedGlassBlurAmount_ = 1;

  Owned<Material> finalPassMtl_;
  Owned<Material> brightnessContrastMaterial_;
  Owned<Material> gaussianBlurMaterial_;
  Owned<Material> boxBlurMaterial_;
  Owned<RenderTarget> bloomRenderTexture_;
  Owned<RenderTarget> frostedGlassRenderTexture_;
  bool renderFrostedGlass_ = false;
  int64_t lastBlurFrame_ = 0;
};

/// On a graphic with shaders/frosted_glass.shader, which shows the blurred scene behind it. The graphic is hidden while
/// there is no such picture, as without post effects.
///
///     Image: {material: materials/frosted_glass.yaml}
///     FrostedGlass: {}
class FrostedGlass final : public SceneComponent {
 public:
  /// Whether any is shown.
  static bool IsWanted();

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override { ShowIfPossible(); }
  void ShowIfPossible();
};

}  // namespace game
