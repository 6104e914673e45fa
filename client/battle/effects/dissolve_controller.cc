#include "client/battle/effects/dissolve_controller.h"

#include "client/battle/effects/material_uniforms.h"
#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/effects/particle_system.h"
#include "engine/graphics/material.h"
#include "engine/scene/scene_object.h"

namespace game {

void DissolveController::Describe(Fields& fields) {
  fields.Add("startDelay", startDelay_);
  fields.Add("dissolveSpeed", dissolveSpeed_);
  fields.Add("gateDoorMaterial", gateDoorMaterial_);
  fields.Add("ashesParticleSystem", ashesParticleSystem_);
  fields.Add("Play", &DissolveController::Play);
  fields.Add("Stop", &DissolveController::Stop);
}

void DissolveController::Play() {
  Reset();
  if (startDelay_ <= 0) return InstantPlay();
  CallLater(startDelay_, [this] { InstantPlay(); });
}

void DissolveController::InstantPlay() {
  transitionFactor_ = 0;
  Owner().SetActive(true);
  isPlaying_ = true;
  if (ashesParticleSystem_) ashesParticleSystem_->Play();
}

void DissolveController::Reset() {
  StopAllRoutines();  // a start that is still to come
  Owner().SetActive(true);
  transitionFactor_ = 0;
  isPlaying_ = false;
  UpdateTransitionVisuals();
}

void DissolveController::OnFrame() {
  if (!isPlaying_ || !gateDoorMaterial_) return;
  transitionFactor_ += Time().DeltaTime() * dissolveSpeed_;
  if (transitionFactor_ < 1) return UpdateTransitionVisuals();
  Reset();
  Owner().SetActive(false);
}

void DissolveController::UpdateTransitionVisuals() {
  if (gateDoorMaterial_) gateDoorMaterial_->Values().SetFloat(MaterialUniforms::TransitionFactor, transitionFactor_);
}

}  // namespace game
