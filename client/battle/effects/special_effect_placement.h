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

  // In its parent's space: where others put it, and where it was held in the last frame.
  Vector3 ownPosition_{0};
  Vector3 heldPosition_{0};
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

/// Holds the oldest particle of the system beside it on its object.
///
///     SpecialEffectWorldMovementCompensation: {}
class SpecialEffectWorldMovementCompensation final : public SceneBehaviourCached {
 private:
  /// Late, when a `SpecialEffectAlign` that stands before it has placed the object.
  void OnLateFrame() override;
};

}  // namespace game
