#include "client/battle/graphics/particle_system_emitter.h"

#include <vector>

#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/effects/particle_system.h"
#include "engine/scene/transform.h"

namespace game {

namespace {

/// In the world.
std::vector<Vector3> GetParticlePlaces(const ParticleSystem& system) {
  const Matrix4 toWorld = system.SpaceToWorld();
  std::vector<Vector3> places;
  for (const Particle& particle : system.Particles()) places.emplace_back(toWorld * Vector4(particle.Position, 1));
  return places;
}

}  // namespace

void ParticleSystemEmitter::Describe(Fields& fields) {
  fields.Add("type", type_);
  fields.Add("distancePerSpawn", distancePerSpawn_);
  fields.Add("distanceSpawnFollowParticle", distanceSpawnFollowParticle_);
  fields.Add("timePerSpawn", timePerSpawn_);
  fields.Add("target", target_);
  fields.Add("count", count_);
  fields.Add("nextSpawnTime", firstDelay_);
  fields.Add("FollowerSpawn", &ParticleSystemEmitter::FollowerSpawn);
}

void ParticleSystemEmitter::OnStart() {
  emitter_ = GetComponent<ParticleSystem>();
  previousPosition_ = GetTransform().Position();
  nextSpawnTime_ = Time().GameTime() + firstDelay_;
}

void ParticleSystemEmitter::OnLateFrame() {
  if (!emitter_) return;
  if (type_ == EmitterType::DISTANCE) return SpawnAlongWay();
  if (TakeDueSpawn()) Emit(GetTransform().Position());
}

void ParticleSystemEmitter::FollowerSpawn() {
  if (emitter_ && TakeDueSpawn() && emitter_->IsEmitting()) emitter_->Emit(count_);
}

bool ParticleSystemEmitter::TakeDueSpawn() {
  if (!IsTimeReached(Time().GameTime(), nextSpawnTime_)) return false;
  nextSpawnTime_ += timePerSpawn_;
  return true;
}

void ParticleSystemEmitter::SpawnAlongWay() {
  Vector3 end = GetTransform().Position();
  if (distanceSpawnFollowParticle_) {
    if (!target_ || target_->Particles().empty()) return;
    end = GetParticlePlaces(*target_).front();
  }
  const float distance = glm::distance(previousPosition_, end);
  if (distancePerSpawn_ <= 0 || distance < distancePerSpawn_) return;

  const Vector3 step = (end - previousPosition_) * (distancePerSpawn_ / distance);
  for (int steps = static_cast<int>(distance / distancePerSpawn_); steps > 0; --steps) Emit(previousPosition_ += step);
}

void ParticleSystemEmitter::Emit(Vector3 position) {
  if (!emitter_->IsEmitting()) return;
  if (!target_) return emitter_->EmitAt(count_, position);
  for (const Vector3 place : GetParticlePlaces(*target_)) emitter_->EmitAt(count_, place);
}

}  // namespace game
