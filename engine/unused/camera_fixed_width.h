#pragma once

#include "engine/graphics/camera.h"

namespace game {

/// Sets the field of view of the camera beside it, so that it sees about the same width on every screen.
///
///     CameraFixedWidth: {defaultAspect: 60}   # the field of view on a square screen, in degrees
class CameraFixedWidth final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreated() override { renderCamera_ = GetComponent<Camera>(); }
  void OnFrame() override;

  float defaultAspect_ = 60;
  Ref<Camera> renderCamera_;
};

}  // namespace game
