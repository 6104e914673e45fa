// Components that work on the particles of the system beside them.
#pragma once

#include <array>

#include "client/battle/effects/basic_effect.h"
#include "engine/effects/scene_behaviour_cached.h"
#include "engine/math/vectors.h"

namespace game {

/// Gives up to ten particles a trail each. The trails are like the `TrailRenderer` beside it, times the particle's
/// size.
///
///     ParticleLineTrails: {}
class ParticleLineTrails final : public SceneBehaviourCached, public IBasicEffect {
 public:
  static constexpr size_t MAX_TRAILS = 10;

  void Play() override;
  void Stop() override;
  bool IsPlaying() const override;

 private:
  void OnCreated() override;
  void OnLateFrame() override;
  Ref<TrailRenderer> MakeTrail(size_t slot) const;

  std::array<Ref<TrailRenderer>, MAX_TRAILS> trails_;
};

/// Turns new particles like its object, plus an offset in degrees.
///
///     ParticlesRotator: {updateEveryFrame: true, roationOffset: [90, 0, 0]}
class ParticlesRotator final : public SceneBehaviourCached {
 public:
  void Describe(Fields& fields) override;

  void UpdateRotation();

 private:
  void OnFrame() override;

  bool updateEveryFrame_ = false;
  Vector3 roationOffset_{0};
};

/// Moves the particles towards its object at an `angle` of 0, and around it in the x-y plane at 90.
///
///     SwirlForce: {forceIntensity: 10, angle: 45}
class SwirlForce final : public SceneBehaviourCached {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnLateFrame() override;

  float forceIntensity_ = 10;
  float angle_ = 45;
};

}  // namespace game
