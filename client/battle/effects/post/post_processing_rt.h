// For scenes in which several cameras draw one picture: each has a `CameraTargetReplacer`, and a last one shows the
// result with a `ScreenQuadRenderer`. A single camera needs neither.
#pragma once

#include "engine/effects/scene_behaviour_cached.h"
#include "engine/graphics/camera.h"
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

/// Makes the camera beside it draw into the shared target.
///
///     CameraTargetReplacer: {postProcessingRT: post.yaml}
class CameraTargetReplacer final : public SceneBehaviourCached, public ICameraHooks {
 public:
  void Describe(Fields& fields) override;

  void OnBeforeRender(Camera& camera) override;

 private:
  void OnCreated() override;

  Ref<PostProcessingRT> postProcessingRT_;
};

/// Covers the target of the camera beside it with the shared one, before that camera draws. So the camera should clear
/// only the depth. Of several, only the one whose camera has the greatest depth does it.
///
///     ScreenQuadRenderer: {postProcessingRT: post.yaml, shader: shaders/copy.shader}
class ScreenQuadRenderer final : public SceneBehaviourCached, public ICameraHooks {
 public:
  /// Among equals the first. Null if there is none.
  static ScreenQuadRenderer* TopRenderer();

  void Describe(Fields& fields) override;

  void OnBeforeRender(Camera& camera) override;

 private:
  void OnEnabled() override;
  void OnDisabled() override;

  Ref<PostProcessingRT> postProcessingRT_;
  Ref<Shader> shader_;

  Owned<Material> material_;
};

}  // namespace game
