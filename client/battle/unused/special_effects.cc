/*
 * Small, independent behaviours for effect objects: they turn, pin or scale a transform, delay
 * emission, pass on particle deaths and hand a position to materials. Most do their work anew each
 * frame. What must be known beforehand, such as the original scale or the subscriptions, is set up
 * on creation or start.
 */
#include "client/battle/unused/special_effects.h"

#include <algorithm>
#include <utility>

#include "base/log.h"
#include "client/battle/effects/material_uniforms.h"
#include "engine/assets/codecs.h"
#include "engine/effects/particle_system.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/material.h"
#include "engine/math/rotations.h"
#include "engine/math/scalars.h"
#include "engine/scene/transform.h"

namespace game {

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
    // The camera found is kept as the target, so a later change of main camera isn't followed
    // while this one exists. With no camera, the next frame tries again.
    target_ = &camera->GetTransform();
  }
  Transform& transform = GetTransform();
  const Vector3 old = transform.EulerAngles();
  // The offset is multiplied on the right, so it turns about the axes of the object that already
  // faces the target, not those of the world.
  const Vector3 turned =
      ToEulerAngles(LookRotation(target_->Position() - transform.Position()) * FromEulerAngles(offset_));
  transform.SetEulerAngles(
      {lockXAxis_ ? old.x : turned.x, lockYAxis_ ? old.y : turned.y, lockZAxis_ ? old.z : turned.z});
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
  // One frame is enough, so it disables itself and leaves emission alone from then on.
  SetEnabled(false);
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
  // With references of 30 and 60 and scales of 1 and 2, a field of view of 45 lies halfway and
  // gives 1.5. Equal references give the first scale instead of a division by zero.
  const float factor =
      Lerp(scale_.x, scale_.y, high > low ? (cameraReference_->FieldOfView() - low) / (high - low) : 0);
  // The factor applies to the scale saved on creation, so it doesn't build up over frames. The
  // transform is written only when the factor changes.
  if (std::exchange(lastScaleFactor_, factor) != factor) GetTransform().SetLocalScale(initScale_ * factor);
}

void SpecialEffectsEventListeners::Listener::Describe(Fields& fields) {
  fields.Add("particle", Particle);
  fields.Add("invoke", Invoke);
}

void SpecialEffectsEventListeners::Describe(Fields& fields) { fields.Add("timeline", timeline_); }

void SpecialEffectsEventListeners::OnStart() {
  for (size_t i = 0; i < timeline_.size(); ++i) {
    if (timeline_[i].Particle) timeline_[i].Particle->Died.Subscribe(this, [this, i] { timeline_[i].Invoke.Raise(); });
  }
}

void WorldSpacePivotToMaterial::Describe(Fields& fields) { fields.Add("materials", materials_); }

void WorldSpacePivotToMaterial::OnFrame() {
  for (const Ref<Material>& material : materials_) {
    // This writes to the material itself, so if several objects list the same one, the last to run
    // decides its pivot.
    if (material) material->Values().SetVector(MaterialUniforms::PivotLocation, {GetTransform().Position(), 0});
  }
}

}  // namespace game
