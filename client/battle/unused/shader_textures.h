// Further components that make a texture for shaders to read.
#pragma once

#include "client/battle/effects/post/helper_cameras.h"

namespace game {

/// Its camera draws the global texture `_PlanarReflection`, blurred along one axis.
///
///     PlanarReflectionController:
///       renderTextureHandler: {resolutionType: Relative, width: 0.5, height: 0.5, depth: 24}
///       blurShader: shaders/gaussian_blur.shader
///       blurDirection: Vertical
///       blurAmount: 1
class PlanarReflectionController final : public SceneBehaviourCached, public IImageEffect {
 public:
  static constexpr PropertyId GlobalShaderKeyword = "_PLANAR_REFLECTION";

  /// The passes of the blur shaders.
  enum class BlurDirection { Vertical, Horizontal };
  friend constexpr const char* EnumNames(BlurDirection) { return "Vertical Horizontal"; }

  void Describe(Fields& fields) override;

  void SetActive(bool activate);
  void OnImageFinished(RenderTarget& source, RenderTarget& destination) override;

 private:
  void OnStart() override;
  void OnDestroyed() override;

  BlurDirection blurDirection_ = BlurDirection::Vertical;
  float blurAmount_ = 1;
  Ref<Shader> blurShader_;
  RenderTextureHandler renderTextureHandler_;

  Owned<Material> blurMaterial_;
};

/// Draws the depth of what its camera sees into the global texture `_CameraDepthTexture`, and switches on the keyword
/// `_DEPTH_RT`. That draws the scene a second time.
///
///     RenderDepthBuffer: {}
class RenderDepthBuffer final : public SceneComponent, public ICameraHooks {
 public:
  void OnBeforeRender(Camera& camera) override;

 private:
  void OnEnabled() override;
  void OnDisabled() override;

  Owned<RenderTarget> depth_;
  DrawList list_;
};

/// Gives frosted glass a still picture while no camera makes a blurred one: to all of it, or only to the graphics
/// below.
///
///     FrostedGlassReplacementTexture: {replacementTexture: backdrop.svg, applyRule: ChildrenOnly}
class FrostedGlassReplacementTexture final : public SceneComponent {
 public:
  enum class ApplyRule { Globally, ChildrenOnly };
  friend constexpr const char* EnumNames(ApplyRule) { return "Globally ChildrenOnly"; }

  void Describe(Fields& fields) override;

  void SetTexture(const Ref<Texture>& texture);

 private:
  void OnStart() override { SetTexture(replacementTexture_); }
  void OnFrame() override;

  Ref<Texture> replacementTexture_;
  ApplyRule applyRule_ = ApplyRule::Globally;

  Owned<Material> materialClone_;
};

}  // namespace game
