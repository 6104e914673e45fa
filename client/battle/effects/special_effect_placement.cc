#include "client/battle/effects/special_effect_placement.h"

#include <algorithm>

#include "base/log.h"
#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/effects/particle_system.h"
#include "engine/graphics/camera.h"
#include "engine/math/rotations.h"
#include "engine/math/scalars.h"
#include "engine/math/vector_math.h"
#include "engine/scene/transform.h"

namespace game {

void SpecialEffectAlign::Describe(Fields& fields) {
  fields.Add("offset", offset_);
  fields.Add("localSpace", localSpace_);
  fields.Add("axis", axis_);
}

void SpecialEffectAlign::OnLateFrame() {
  const Vector3 position = GetTransform().Position();
  const Vector3 wanted = localSpace_ ? Vector3(position.x, offset_, position.z) : Normalized(axis_) * offset_;
  if (wanted != position) GetTransform().SetPosition(wanted);
}

void SpecialEffectRotateTowards::Describe(Fields& fields) {
  fields.Add("offset", offset_);
  fields.Add("target", target_);
  fields.Add("lockXAxis", lockXAxis_);
  fields.Add("lockYAxis", lockYAxis_);
  fields.Add("lockZAxis", lockZAxis_);
}

void SpecialEffectRotateTowards::OnLateFrame() {
  if (!target_) {
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    target_ = &camera->GetTransform();
  }
  Transform& transform = GetTransform();
  const Vector3 old = transform.EulerAngles();
  const Vector3 turned =
      ToEulerAngles(LookRotation(target_->Position() - transform.Position()) * FromEulerAngles(offset_));
  transform.SetEulerAngles(
      {lockXAxis_ ? old.x : turned.x, lockYAxis_ ? old.y : turned.y, lockZAxis_ ? old.z : turned.z});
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

void SpecialEffectWorldPlane::OnLateFrame() {
  GetTransform().SetPosition(Vector3(0));
  GetTransform().SetRotation(NO_ROTATION);
}

void SpecialEffectTrailSkipFirstFrame::OnCreated() {
  if (GetParticleSystem()) GetParticleSystem()->SetEmitting(false);
}

void SpecialEffectTrailSkipFirstFrame::OnFrame() {
  if (GetParticleSystem()) GetParticleSystem()->SetEmitting(true);
  SetEnabled(false);
}

void SpecialEffectWorldMovementCompensation::OnFrame() {
  ParticleSystem* system = GetParticleSystem().Get();
  if (!system || system->Particles().empty()) return;
  system->Particles().front().Position = glm::inverse(system->SpaceToWorld()) * Vector4(GetTransform().Position(), 1);
}

void FOV_BasedScaler::Describe(Fields& fields) {
  fields.Add("cameraReference", cameraReference_);
  fields.Add("fovReference", fovReference_);
  fields.Add("scale", scale_);
}

void FOV_BasedScaler::OnCreated() {
  if (!cameraReference_) Log::Error("{}cameraReference is null", LogFlag());
  initScale_ = GetTransform().LocalScale();
}

void FOV_BasedScaler::OnFrame() {
  if (!cameraReference_) return;
  const auto [low, high] = std::minmax(fovReference_.x, fovReference_.y);
  const float factor =
      Lerp(scale_.x, scale_.y, high > low ? (cameraReference_->FieldOfView() - low) / (high - low) : 0);
  if (std::exchange(lastScaleFactor_, factor) != factor) GetTransform().SetLocalScale(initScale_ * factor);
}

}  // namespace game
