#pragma once

#include "engine/core/signal.h"
#include "engine/graphics/camera.h"

namespace game {

/// Lets code without a camera of its own draw with the camera beside this component. The signals belong to the `App`,
/// and every enabled `CameraEvents` raises them, so usually only one camera should have it.
///
///     CameraEvents: {}
class CameraEvents final : public SceneComponent, public ICameraHooks {
 public:
  /// Before the camera renders.
  static Signal<>& PreRender();
  /// After the camera has drawn the scene, with its view and depth buffer. Immediate drawing in the world goes here.
  static Signal<>& PostRender();
  /// Over everything else, with a view in the screen's pixels.
  static Signal<>& GUI();

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnBeforeRender(Camera&) override { PreRender().RaiseGuarded("PreRender"); }
  void OnAfterRender(Camera&) override { PostRender().RaiseGuarded("PostRender"); }
  void OnDrawingOverlay();
};

}  // namespace game
