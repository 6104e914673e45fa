// Emits from the `ParticleSystem` beside it, on a timer or at even distances along its way.
//
//     ParticleSystemEmitter:
//       type: DISTANCE                      # or TIME
//       count: 1                            # particles each time
//       distancePerSpawn: 1
//       timePerSpawn: 1
//       nextSpawnTime: 1                    # the delay before the first timed ones
//       target: Sparks                      # emits at each particle of that system instead
//       distanceSpawnFollowParticle: true   # the way is that of the target's first particle
#pragma once

#include "engine/math/vectors.h"
#include "engine/scene/scene_component.h"

namespace game {

class ParticleSystem;

class ParticleSystemEmitter final : public SceneComponent {
 public:
  enum class EmitterType { TIME, DISTANCE };
  friend constexpr const char* EnumNames(EmitterType) { return "TIME DISTANCE"; }

  void Describe(Fields& fields) override;

  EmitterType GetEmitterType() const { return type_; }
  /// The timed step, but always from its own place.
  void FollowerSpawn();

 private:
  void OnStart() override;
  void OnLateFrame() override;
  bool TakeDueSpawn();
  void SpawnAlongWay();
  /// At the target's particles if it has a target.
  void Emit(Vector3 position);

  EmitterType type_ = EmitterType::TIME;
  float distancePerSpawn_ = 1;
  bool distanceSpawnFollowParticle_ = false;
  float timePerSpawn_ = 1;
  Ref<ParticleSystem> target_;
  int count_ = 1;
  float firstDelay_ = 1;

  Ref<ParticleSystem> emitter_;
  Vector3 previousPosition_{0};
  double nextSpawnTime_ = 0;
};

}  // namespace game
