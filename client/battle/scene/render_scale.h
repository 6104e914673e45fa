// The battle can be drawn with fewer pixels than the screen has, while the HUD stays sharp. Screen points then need
// the camera's `scaleForCamera`.
#pragma once

#include "client/toolkit/effects/transition_listener.h"
#include "engine/graphics/render_target.h"
#include "engine/math/vectors.h"
#include "engine/scene/scene_component.h"

namespace game {

class Camera;
class RawImage;

/// What the developer tools ask for, in `App::Global`. It counts only for a debug user, and -1 asks for nothing.
struct DebugScreenRender {
  float Scaling = -1;
  int AntiAliasing = -1;
};

/// Gives a camera a target of its own, unless it draws at full scale with one sample.
///
///     GameCameraRenderTextureHandler: {gameCamera: Camera}
class GameCameraRenderTextureHandler final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  // A change takes effect with the next frame.
  Vector2 RenderScaling() const { return curRenderScaling_; }
  void SetRenderScaling(Vector2 scaling) { curRenderScaling_ = scaling; }
  /// Samples for each pixel.
  int AntiAlias() const { return curAntiAlias_; }
  void SetAntiAlias(int samples) { curAntiAlias_ = samples; }

 private:
  void OnFrame() override;
  void OnDestroyed() override { ReleaseTexture(); }
  void ApplyDebugOverrides();
  void ReleaseTexture();

  Ref<Camera> gameCamera_;
  Owned<RenderTarget> renderTexture_;
  Vector2 curRenderScaling_{1};
  int curAntiAlias_ = 1;
};

/// Shows the main camera's target on the screen, while it has one. When the `MenuTransitionController` of its scene
/// closes, all else of the scene ends at once, and its last picture stays behind the next screen until that has faded
/// in.
///
///     GameRenderTexture: {image: Image, ownCamera: ScreenCamera}
class GameRenderTexture final : public SceneComponent, public IUITransitionListener {
 public:
  void Describe(Fields& fields) override;

  void OnTransitionStateChanged(OpenState state) override;

 private:
  void OnStart() override;
  void OnLateFrame() override;
  void Show(RenderTarget* picture);
  void KeepLastPicture();

  Ref<RawImage> image_;
  Ref<Camera> ownCamera_;
  Ref<Camera> gameCamera_;
  Owned<RenderTarget> lastPicture_;
};

}  // namespace game
