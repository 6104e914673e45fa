// Components that hold, turn or scale the object of an effect in every frame.
#pragma once

#include "engine/animation/curve.h"
#include "engine/effects/scene_behaviour_cached.h"
#include "engine/math/vectors.h"

namespace game {

/// With `localSpace`, holds its object at the height `offset`. Otherwise it holds it at `axis` times `offset`.
///
///     SpecialEffectAlign: {localSpace: true, offset: 0.05}
class SpecialEffectAlign final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnLateFrame() override;

  float offset_ = 0;
  bool localSpace_ = false;
  Vector3 axis_ = WORLD_UP;
};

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

/// Multiplies its object's first scale by a curve over the seconds since its start.
///
///     SpecialEffectScale: {timeline: [[0, 0], [0.3, 1]], looping: false}
class SpecialEffectScale final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override;
  void OnLateFrame() override;

  Curve timeline_;
  bool looping_ = false;

  double startTime_ = 0;
  Vector3 startScale_{1};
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

/// Holds the oldest particle of the system beside it on its object.
///
///     SpecialEffectWorldMovementCompensation: {}
class SpecialEffectWorldMovementCompensation final : public SceneBehaviourCached {
 private:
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

}  // namespace game
