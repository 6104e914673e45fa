#pragma once

#include "engine/scene/transform.h"

namespace game {

/// Shakes a transform around its parent's origin, with smooth noise that dies down. Without a `shakeTransform`, it
/// shakes its own.
///
///     CameraShaker: {shakeTransform: Holder, shakeSpeed: 20, shakeRampdownSpeed: 1, shakeAxisMultiplier: [1, 1]}
class CameraShaker final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// Adds to the intensity, up to 1.
  void Shake(float intensity);
  float ShakeIntensity() const { return shakeIntensity_; }

 private:
  void OnCreated() override;
  void OnLateFrame() override;

  Ref<Transform> shakeTransform_;
  float shakeSpeed_ = 20;           // hills and valleys of the noise in a second
  float shakeRampdownSpeed_ = 1;    // intensity that is lost in a second
  Vector2 shakeAxisMultiplier_{1};  // the farthest it can go along x and y
  float shakeIntensity_ = 0;
};

}  // namespace game
