#include "client/toolkit/effects/animation_helpers.h"

#include "engine/animation/clip_player.h"
#include "engine/assets/codecs.h"
#include "engine/effects/particle_system.h"
#include "engine/math/rotations.h"
#include "engine/math/scalars.h"

namespace game {

void LerpBetween::Describe(Fields& fields) {
  fields.Add("from", From);
  fields.Add("to", To);
  fields.Add("progress", Progress);
}

void LerpBetween::OnLateFrame() {
  if (!From || !To) return;
  const float t = Clamp01(Progress);
  Transform& transform = GetTransform();
  transform.SetPosition(glm::mix(From->Position(), To->Position(), t));
  transform.SetRotation(Lerp(From->Rotation(), To->Rotation(), t));
  transform.SetLocalScale(glm::mix(From->LocalScale(), To->LocalScale(), t));
}

void DelayedAnimationPlay::Describe(Fields& fields) {
  fields.Add("playAutomaticallyDelay", playAutomaticallyDelay_);
  fields.Add("anim", anim_);
  fields.Add("PlayAfterDelay", &DelayedAnimationPlay::PlayAfterDelay);
}

void DelayedAnimationPlay::OnEnabled() {
  if (!anim_) anim_ = GetComponent<ClipPlayer>();
  anim_->SetPlaysAutomatically(false);
  anim_->Rewind();
  if (const AnimationClip* clip = anim_->DefaultClip()) anim_->SampleClip(*clip, 0);
  PlayAfterDelay(playAutomaticallyDelay_);
}

void DelayedAnimationPlay::PlayAfterDelay(float delay) {
  if (delay <= 0) return;
  routine_.Stop();
  routine_ = CallLater(delay, [this] { anim_->PlayDefault(); });
}

void ParticlePlayOnEnable::OnEnabled() { GetComponent<ParticleSystem>()->Play(); }

void ParticlePlayOnEnable::OnDisabled() {
  if (const Ref<ParticleSystem> system = GetComponent<ParticleSystem>()) system->Stop();
}

}  // namespace game
