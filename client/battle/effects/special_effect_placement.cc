#include "client/battle/effects/special_effect_placement.h"

#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/effects/particle_system.h"
#include "engine/math/vector_math.h"
#include "engine/scene/transform.h"

namespace game {

void SpecialEffectAlign::Describe(Fields& fields) {
  fields.Add("offset", offset_);
  fields.Add("localSpace", localSpace_);
  fields.Add("axis", axis_);
}

void SpecialEffectAlign::OnLateFrame() {
  Transform& transform = GetTransform();
  // Start from where it was put, because a parent that tilts swings the held place away.
  if (transform.LocalPosition() == heldPosition_) transform.SetLocalPosition(ownPosition_);
  ownPosition_ = transform.LocalPosition();
  const Vector3 position = transform.Position();
  transform.SetPosition(localSpace_ ? Vector3(position.x, offset_, position.z) : Normalized(axis_) * offset_);
  heldPosition_ = transform.LocalPosition();
}

void SpecialEffectScale::Describe(Fields& fields) {
  fields.Add("timeline", timeline_);
  fields.Add("looping", looping_);
}

void SpecialEffectScale::OnStart() {
  startTime_ = Time().GameTime();
  startScale_ = GetTransform().LocalScale();
}

void SpecialEffectScale::OnLateFrame() {
  const double now = Time().GameTime();
  GetTransform().SetLocalScale(timeline_.Evaluate(static_cast<float>(now - startTime_)) * startScale_);
  if (!IsTimeReached(now, startTime_ + timeline_.EndTime())) return;
  startTime_ = now;
  if (!looping_) SetEnabled(false);
}

void SpecialEffectWorldMovementCompensation::OnLateFrame() {
  ParticleSystem* system = GetParticleSystem().Get();
  if (!system || system->Particles().empty()) return;
  system->Particles().front().Position = glm::inverse(system->SpaceToWorld()) * Vector4(GetTransform().Position(), 1);
}

}  // namespace game
