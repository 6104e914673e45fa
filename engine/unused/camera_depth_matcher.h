#pragma once

#include <utility>

#include "engine/graphics/camera.h"

namespace game {

/// Keeps the camera beside it just after another camera in the order of drawing.
///
///     CameraDepthMatcher: {referenceCamera: MainCamera, depthOffset: 0.1}
class CameraDepthMatcher final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  const Ref<Camera>& ReferenceCamera() const { return referenceCamera_; }
  void SetReferenceCamera(Ref<Camera> camera) { referenceCamera_ = std::move(camera); }
  float DepthOffset() const { return depthOffset_; }
  void SetDepthOffset(float offset) { depthOffset_ = offset; }

 private:
  void OnCreated() override { ownCamera_ = GetComponent<Camera>(); }
  void OnLateFrame() override;

  Ref<Camera> referenceCamera_;
  float depthOffset_ = 0.1f;
  Ref<Camera> ownCamera_;
};

}  // namespace game
