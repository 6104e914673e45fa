// The effects of the gate that an opened key unlocks.
#pragma once

#include <vector>

#include "client/battle/effects/basic_effect.h"
#include "client/battle/scene/camera_shake.h"
#include "client/toolkit/buttons/haptic_feedback.h"
#include "client/toolkit/displays/style_libraries.h"
#include "client/toolkit/object_display.h"
#include "engine/assets/wired_event.h"

namespace game {

class DissolveController;
class FXControllerSpawner;
class Graphic;
class ModelRenderer;
class ParticleSystem;

namespace core {
class GachaKey;
}

/// Lets an `FXController` above it play the default clip of the `ClipPlayer` beside it, on an object that is hidden
/// until then.
///
///     ClipEffect: {}
class ClipEffect final : public SceneComponent, public IBasicEffect {
 public:
  void Play() override;
  void Stop() override;
  bool IsPlaying() const override;
};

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
///       doorDissolveEffect: Lock
///       cameraShake: Camera
///       intensity: ImpactHeavy
///       opening: [{Scene.SetTrigger: Open}]
class GachaStartController final : public SceneComponent, public IBasicEffect {
 public:
  void Describe(Fields& fields) override;

  /// Hands the key to the displays in its effect. None, and a training key that needs no forging, isn't shown.
  void InitializeGachaEffect(const Shared<core::GachaKey>& key);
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
  WiredEvent<> opening_;

  bool shouldPlayKeyEffect_ = true;
};

/// The light in the gateway, and what it falls on. Everything keeps its own opacity.
///
///     GateLight:
///       houseStyles: styles/houses.yaml
///       neutralColor: "#FFC860"
///       doorway: Doorway                # a ModelRenderer
///       particles: [Glow, Motes]
///       graphics: [Rays]
class GateLight final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// Fades to the colour of that house.
  void Shine(core::House house);

 private:
  void SetColor(Color color);

  Ref<HouseStyleLibrary> houseStyles_;
  Color neutralColor_{1, 0.78f, 0.38f, 1};
  Ref<ModelRenderer> doorway_;
  std::vector<Ref<ParticleSystem>> particles_;
  std::vector<Ref<Graphic>> graphics_;

  Color color_ = neutralColor_;
  RoutineHandle fade_;
};

}  // namespace game
