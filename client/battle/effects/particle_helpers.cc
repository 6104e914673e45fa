#include "client/battle/effects/particle_helpers.h"

#include <fmt/format.h>

#include <algorithm>
#include <vector>

#include "engine/assets/codecs.h"
#include "engine/effects/particle_system.h"
#include "engine/effects/trail_renderer.h"
#include "engine/math/rotations.h"
#include "engine/math/scalars.h"
#include "engine/math/vector_math.h"
#include "engine/scene/transform.h"

namespace game {

namespace {

/// A younger particle has no trail yet, which hides the jump from the trail's last particle.
constexpr float TRAIL_START_PROGRESS = 0.05f;
/// Metres a second for each unit of a swirl's intensity.
constexpr float SWIRL_SPEED = 25.0f / 60;

}  // namespace

void ParticleLineTrails::OnCreated() { GetTrailRenderer()->SetEnabled(false); }

void ParticleLineTrails::Play() {
  GetParticleSystem()->Stop();
  for (const Ref<TrailRenderer>& trail : trails_) {
    if (trail) trail->Clear();
  }
  GetParticleSystem()->Play();
}

void ParticleLineTrails::Stop() { GetParticleSystem()->Stop(); }

bool ParticleLineTrails::IsPlaying() const { return GetParticleSystem()->IsPlaying(); }

Ref<TrailRenderer> ParticleLineTrails::MakeTrail(size_t slot) const {
  const TrailRenderer& pattern = *GetTrailRenderer();
  const Ref<SceneObject> object = SceneObject::Create(fmt::format("trail_{}", MAX_TRAILS - slot), &Owner());
  object->SetLayer(Owner().Layer());
  const Ref<TrailRenderer> trail = object->AddComponent<TrailRenderer>();
  trail->SetSharedMaterial(pattern.SharedMaterial());
  trail->SetColors(pattern.Colors());
  trail->SetLifetime(pattern.Lifetime());
  trail->SetMinDistance(pattern.MinDistance());
  trail->SetSortingOrder(pattern.SortingOrder());
  return trail;
}

void ParticleLineTrails::OnLateFrame() {
  const ParticleSystem& system = *GetParticleSystem();
  const std::span<const Particle> first = system.Particles().first(std::min(system.Particles().size(), MAX_TRAILS));
  std::vector<Particle> particles(first.begin(), first.end());
  std::ranges::stable_sort(particles, {}, &Particle::RemainingLifetime);

  for (size_t slot = 0; slot < MAX_TRAILS; ++slot) {
    Ref<TrailRenderer>& trail = trails_[slot];
    const Particle* particle = slot < particles.size() ? &particles[slot] : nullptr;
    if (particle) {
      if (!trail) trail = MakeTrail(slot);
      const float size = system.Settings().CurrentSize(*particle);
      trail->SetWidths(GetTrailRenderer()->StartWidth() * size, GetTrailRenderer()->EndWidth() * size);
      trail->GetTransform().SetPosition(system.SpaceToWorld() * Vector4(particle->Position, 1));
    }
    if (trail) trail->Owner().SetActive(particle && particle->Progress() > TRAIL_START_PROGRESS);
  }
}

void ParticlesRotator::Describe(Fields& fields) {
  fields.Add("updateEveryFrame", updateEveryFrame_);
  fields.Add("roationOffset", roationOffset_);
  fields.Add("UpdateRotation", &ParticlesRotator::UpdateRotation);
}

void ParticlesRotator::OnFrame() {
  if (updateEveryFrame_) UpdateRotation();
}

void ParticlesRotator::UpdateRotation() {
  GetParticleSystem()->Settings().Orientation = FromEulerAngles(GetTransform().EulerAngles() + roationOffset_);
}

void SwirlForce::Describe(Fields& fields) {
  fields.Add("forceIntensity", forceIntensity_);
  fields.Add("angle", angle_);
}

void SwirlForce::OnLateFrame() {
  if (!GetParticleSystem()) return;
  const Vector3 middle = glm::inverse(GetParticleSystem()->SpaceToWorld()) * Vector4(GetTransform().Position(), 1);
  for (Particle& particle : GetParticleSystem()->Particles()) {
    const Vector3 inwards = Normalized(middle - particle.Position);
    const Vector3 around(-inwards.y, inwards.x, inwards.z);
    particle.Velocity = glm::mix(inwards, around, Clamp01(angle_ / 90)) * forceIntensity_ * SWIRL_SPEED;
  }
}

}  // namespace game
