// The composite effects of the screen on which a key is opened.
#pragma once

#include "client/battle/effects/basic_effect.h"
#include "client/battle/scene/camera_shake.h"
#include "client/toolkit/buttons/haptic_feedback.h"

namespace game {

class DissolveController;
class FXControllerSpawner;

namespace core {
class GachaKey;
}

/// For each reward that appears.
///
///     SpawnEffectController:
///       spawnEffect: Burst
///       unitCameraShake: UnitCamera                  # also gateCameraShake and spawnCameraShake
///       unitCameraShake_prop: {duration: 0.3, magnitude: 0.1}
class SpawnEffectController final : public SceneComponent, public IBasicEffect {
 public:
  void Describe(Fields& fields) override;

  void Play() override;
  void Stop() override {}
  bool IsPlaying() const override;
  void SetEffectColor(Color color);

 private:
  struct Shake {
    Ref<CameraShake> Shaker;
    CameraShake::ShakeProperties Properties;
  };

  Ref<FXControllerSpawner> spawnEffect_;
  Shake unit_, gate_, spawn_;
};

/// For the moment when the key opens the gate.
///
///     GachaStartController:
///       gachaKeyRevealEffect: Key
///       doorDissolveEffect: Door
///       cameraShake: Camera
///       intensity: ImpactHeavy
class GachaStartController final : public SceneComponent, public IBasicEffect {
 public:
  void Describe(Fields& fields) override;

  /// A training key that needs no forging isn't shown.
  void InitializeGachaEffect(const core::GachaKey& key);
  void Play() override;
  void Stop() override {}
  bool IsPlaying() const override;
  void SetKeyColor(Color color);
  void ShakeCamera();
  void ExecuteHapticFeedback() { HapticFeedback::Impact(intensity_); }

 private:
  Ref<FXControllerSpawner> gachaKeyRevealEffect_;
  Ref<DissolveController> doorDissolveEffect_;
  Ref<CameraShake> cameraShake_;
  HapticFeedbackKind intensity_ = HapticFeedbackKind::SelectionChange;

  bool shouldPlayKeyEffect_ = true;
};

}  // namespace game
