// For scenes in which several cameras draw one picture: each has a `CameraTargetReplacer`, and a last one shows the
// result with a `ScreenQuadRenderer`. A single camera needs neither.
#pragma once

#include "client/battle/effects/post/post_processing_rt.h"
#include "engine/effects/scene_behaviour_cached.h"

namespace game {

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
