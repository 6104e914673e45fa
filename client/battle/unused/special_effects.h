// Further components for the objects of effects.
#pragma once

#include <vector>

#include "engine/assets/wired_event.h"
#include "engine/effects/scene_behaviour_cached.h"
#include "engine/math/vectors.h"

namespace game {

class Material;

/// Looks at a target, by default the main camera, and then turns by `offset`. A locked Euler angle stays as it is.
///
///     SpecialEffectRotateTowards: {target: Marker, offset: [0, 180, 0], lockXAxis: true}
class SpecialEffectRotateTowards final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnLateFrame() override;

  Vector3 offset_{0};
  Ref<Transform> target_;
  bool lockXAxis_ = false;
  bool lockYAxis_ = false;
  bool lockZAxis_ = false;
};

/// Holds its object on the world's origin and axes.
///
///     SpecialEffectWorldPlane: {}
class SpecialEffectWorldPlane final : public SceneComponent {
 private:
  void OnLateFrame() override;
};

/// Keeps the particle system beside it from emitting until its object has been placed.
///
///     SpecialEffectTrailSkipFirstFrame: {}
class SpecialEffectTrailSkipFirstFrame final : public SceneBehaviourCached {
 private:
  void OnCreated() override;
  void OnFrame() override;
};

/// Scales its object with a camera's field of view: from the first `scale` at the lower `fovReference` to the second at
/// the higher.
///
///     FOV_BasedScaler: {cameraReference: Camera, fovReference: [30, 60], scale: [1, 2]}
class FOV_BasedScaler final : public SceneBehaviourCached {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;
  void OnFrame() override;

  Ref<Camera> cameraReference_;
  Vector2 fovReference_{0};
  Vector2 scale_{1};

  Vector3 initScale_{1};
  float lastScaleFactor_ = 0;
};

/// Makes calls whenever a particle of a system dies.
///
///     SpecialEffectsEventListeners: {timeline: [{particle: Meteors, invoke: [Flash.Play]}]}
class SpecialEffectsEventListeners final : public SceneComponent {
 public:
  struct Listener {
    void Describe(Fields& fields);

    Ref<ParticleSystem> Particle;
    WiredEvent<> Invoke;
  };

  void Describe(Fields& fields) override;

 private:
  void OnStart() override;

  std::vector<Listener> timeline_;
};

/// Tells shared materials where its object is, as `_PivotLocation`.
///
///     WorldSpacePivotToMaterial: {materials: [vortex.yaml]}
class WorldSpacePivotToMaterial final : public SceneBehaviourCached {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnFrame() override;

  std::vector<Ref<Material>> materials_;
};

}  // namespace game
