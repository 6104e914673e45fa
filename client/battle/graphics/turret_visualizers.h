#pragma once

#include <string>
#include <vector>

#include "client/battle/view/visualizers.h"
#include "engine/scene/scene_component.h"

namespace game {

class ClipPlayer;
class ParticleSystem;

/// Turns a turret's parts, and tells the fired visualizers on and below its object of each shot. Without a
/// `pitchAnchor`, the other anchor both turns and tilts.
///
///     TurretVisualizer: {rotationAnchor: Swivel, pitchAnchor: Barrel, invertYaw: false, invertPitch: false}
class TurretVisualizer final : public SceneComponent, public ITurretVisualizer {
 public:
  void Describe(Fields& fields) override;
  void UpdateVisuals(float yaw, float pitch, bool fired) override;

 private:
  void OnCreated() override { firedVisualizers_ = GetComponentsInChildren<IFiredVisualizer>(Inactive::Include); }

  bool invertYaw_ = false;
  bool invertPitch_ = false;
  Ref<Transform> rotationAnchor_;
  Ref<Transform> pitchAnchor_;
  std::vector<Ref<IFiredVisualizer>> firedVisualizers_;
};

///     ParticleFiredVisualizer: {particleSystem: Flash}
class ParticleFiredVisualizer final : public SceneComponent, public IFiredVisualizer {
 public:
  void Describe(Fields& fields) override;
  void Fired() override;

 private:
  Ref<ParticleSystem> particleSystem_;
};

/// Plays a clip of the first `ClipPlayer` on or below its object, if that has it.
///
///     AnimatedFiredVisualizer: {fireAnimation: fire}
class AnimatedFiredVisualizer final : public SceneComponent, public IFiredVisualizer {
 public:
  void Describe(Fields& fields) override;
  void Fired() override;

 private:
  void OnCreated() override;

  std::string fireAnimation_ = "fire";
  Ref<ClipPlayer> animator_;
};

}  // namespace game
