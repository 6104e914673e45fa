#include "client/battle/effects/meshes/particle_mesher.h"

#include <algorithm>
#include <utility>

#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/effects/particle_system.h"
#include "engine/graphics/camera.h"
#include "engine/math/vector_math.h"
#include "engine/scene/transform.h"

namespace game {

void ParticleMesher::Describe(Fields& fields) {
  fields.Add("distanceThreshold", distanceThreshold_);
  fields.Add("spawnRate", spawnRate_);
  fields.Add("tiling", tiling_);
  fields.Add("billboard", billboard_);
  fields.Add("local", local_);
  fields.Add("normal", normal_);
  fields.Add("synchronizeThreads", synchronizeThreads_);
}

void ParticleMesher::OnCreated() {
  sharedMesh_ = CreateAsset<Mesh>();
  GetComponent<MeshRenderer>()->SetMesh(sharedMesh_.get());
  int& maxParticles = GetParticleSystem()->Settings().MaxParticles;
  maxParticles = std::min(maxParticles, MAX_ALLOWED_POINTS);
}

void ParticleMesher::OnFrame() {
  EmitIfDue();
  if (!TakeBuild()) return;
  UpdateCachedData();
  cachedData_.Points.size() < 2 ? shown_.Clear() : StartBuild();
}

void ParticleMesher::OnLateFrame() {
  if (synchronizeThreads_) {
    std::unique_lock lock(mutex_);
    changed_.wait(lock, [this] { return state_ != State::Building; });
  }
  TakeBuild();
  UpdateMesh();
}

void ParticleMesher::EmitIfDue() {
  elapsedTime_ += Time().DeltaTime();
  if (!GetParticleSystem()->IsPlaying()) return;
  const Vector3 moved = GetTransform().Position() - lastPosition_;
  const bool isFar = distanceThreshold_ > 0 && glm::dot(moved, moved) >= distanceThreshold_;
  if (!isFar && !(spawnRate_ > 0 && IsTimeReached(elapsedTime_, 1 / spawnRate_))) return;
  GetParticleSystem()->Emit(1);
  elapsedTime_ = 0;
  lastPosition_ = GetTransform().Position();
}

void ParticleMesher::UpdateCachedData() {
  const ParticleSystem& system = *GetParticleSystem();
  cachedData_.Points.clear();
  for (const Particle& particle : system.Particles()) {
    cachedData_.Points.push_back({particle.Position, system.Settings().CurrentColor(particle),
                                  system.Settings().CurrentSize(particle), particle.RemainingLifetime});
  }
  cachedData_.FaceNormal = Normalized(glm::transpose(glm::mat3(system.SpaceToWorld())) * GetFaceNormal());
  cachedData_.Tiling = tiling_;
}

Vector3 ParticleMesher::GetFaceNormal() const {
  if (!billboard_) return -Normalized(local_ ? GetTransform().TransformDirection(normal_) : normal_);
  const Ref<Camera> camera = Camera::Main();
  return camera ? camera->GetTransform().Forward() : WORLD_FORWARD;
}

void ParticleMesher::StartBuild() {
  const std::lock_guard lock(mutex_);
  state_ = State::Building;
  if (!computationThread_.joinable()) computationThread_ = std::thread(&ParticleMesher::CreateMesh, this);
  changed_.notify_all();
}

bool ParticleMesher::TakeBuild() {
  const std::lock_guard lock(mutex_);
  if (state_ != State::Built) return state_ == State::Idle;
  state_ = State::Idle;
  if (failure_) std::rethrow_exception(std::exchange(failure_, nullptr));
  std::swap(shown_, built_);
  return true;
}

// In every frame, because the object may have moved away from the particles since they were copied.
void ParticleMesher::UpdateMesh() {
  MeshData& mesh = sharedMesh_->Edit();
  mesh = shown_;
  if (GetParticleSystem()->GetSpace() == ParticleSystem::Space::Local) return;
  const Matrix4 toWorld = GetParticleSystem()->SpaceToWorld();
  for (Vector3& position : mesh.Positions)
    position = GetTransform().InverseTransformPoint(toWorld * Vector4(position, 1));
}

void ParticleMesher::CreateMesh() {
  std::unique_lock lock(mutex_);
  while (true) {
    changed_.wait(lock, [this] { return state_ == State::Building || state_ == State::Stopping; });
    if (state_ == State::Stopping) return;

    lock.unlock();
    try {
      built_.Clear();
      BuildMesh(cachedData_, &built_);
    } catch (...) {
      failure_ = std::current_exception();
    }
    lock.lock();
    if (state_ == State::Building) state_ = State::Built;
    changed_.notify_all();
  }
}

void ParticleMesher::ClearThread() {
  if (!computationThread_.joinable()) return;
  {
    const std::lock_guard lock(mutex_);
    state_ = State::Stopping;
  }
  changed_.notify_all();
  computationThread_.join();
  state_ = State::Idle;
  failure_ = nullptr;
}

void ParticleMesher::AddRung(Vector3 middle, Vector3 reach, Color32 color, Vector2 uv, MeshData* mesh) {
  mesh->Positions.insert(mesh->Positions.end(), {middle + reach, middle - reach});
  mesh->Colors.insert(mesh->Colors.end(), 2, color);
  mesh->Uv0.insert(mesh->Uv0.end(), {{0, uv.y, 0, 0}, {uv, 0, 0}});
}

void ParticleMesher::JoinLastRungs(MeshData* mesh) {
  const auto first = static_cast<uint32_t>(mesh->Positions.size() - 4);
  for (const uint32_t corner : {0u, 1u, 2u, 2u, 1u, 3u}) mesh->Indices.push_back(first + corner);
}

}  // namespace game
