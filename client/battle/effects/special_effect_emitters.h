// Components that tell particle systems when and how much to emit.
#pragma once

#include "client/battle/view/visualizers.h"
#include "engine/animation/curve.h"
#include "engine/effects/scene_behaviour_cached.h"
#include "engine/math/vectors.h"

namespace game {

/// Turns a rate into whole particles, and carries the fraction over to the next frame.
struct EmissionCounter {
  int TakeDue(float seconds);

  float Count = 0;  // a second
  float Remainder = 0;
};

/// Emits from the system beside it, at a rate that follows a curve again and again. Each particle turns about an axis
/// between the two given ones.
///
///     SpecialEffectDensify: {emissionRate: [[0, 2], [1, 20], [2, 2]], rotationMin: [0, 1, 0], rotationMax: [1, 1, 0]}
class SpecialEffectDensify final : public SceneBehaviourCached {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnFixedStep() override;
  void OnFrame() override;

  Vector3 rotationMin_{0};
  Vector3 rotationMax_{0};
  Curve emissionRate_;

  EmissionCounter counter_;
};

/// For the events of a mine's clip.
///
///     SpecialEffectMine: {spark: Spark, blink: Lamp}
class SpecialEffectMine final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  void Exploding();
  /// Makes it blink twice a second.
  void Triggered();

 private:
  Ref<ParticleSystem> spark_;
  Ref<ParticleSystem> blink_;
};

/// Emits from the system beside it, at a rate that depends on the progress. Without `normalizedTime`, the progress is
/// spread over the whole curve.
///
///     SpecialEffectProgressSpawner: {emissionRate: [[0, 2], [1, 30]], normalizedTime: true}
class SpecialEffectProgressSpawner final : public SceneBehaviourCached, public IProgressVisualizer {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnFixedStep() override;
  void OnFrame() override;

  Curve emissionRate_;
  bool normalizedTime_ = true;
  float normalizationValue_ = 1;

  EmissionCounter counter_;
};

}  // namespace game
