/*
 * Ties loops, with optional sounds at their start and end, to the life of an effect.
 * StatusEffectAudio follows the enabling and disabling of its object, while LoopingParticleAudio
 * asks its particles on each frame.
 */
#include "client/battle/audio/effect_audio.h"

#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"

namespace game {

void StatusEffectAudio::Describe(Fields& fields) {
  fields.Add("start", start_);
  fields.Add("loop", loop_);
  fields.Add("end", end_);
  fields.Add("playOnTransform", playOnTransform_);
}

void StatusEffectAudio::OnStart() {
  hasStarted_ = true;
  // The enabling that came before the start was ignored, so it is made up for here.
  OnEnabled();
}

// A new graphic is enabled once before its effects are hidden. That isn't to be heard.
void StatusEffectAudio::OnEnabled() {
  if (!hasStarted_) return;
  loopSession_.Start(loop_, Place());
  if (start_) AudioManager::Play(start_, Place());
}

void StatusEffectAudio::OnDisabled() {
  if (!hasStarted_) return;
  loopSession_.Stop();
  if (end_) AudioManager::Play(end_, Place());
}

void LoopingParticleAudio::Describe(Fields& fields) {
  fields.Add("start", start_);
  fields.Add("sound", sound_);
  fields.Add("end", end_);
  fields.Add("playOnTransform", playOnTransform_);
}

void LoopingParticleAudio::BeforeDestroy() {
  hasEnded_ = true;  // or the last particles would start it again
  StopLoop();
}

void LoopingParticleAudio::OnFrame() {
  const bool isAlive = !hasEnded_ && particleEffect_ && particleEffect_->IsAnyAlive();
  // Nothing happens while the loop already matches the particles. The start and end sounds are
  // thus heard only when that changes, not on each frame.
  if (isAlive == loopSession_.IsHeld()) return;
  if (!isAlive) return StopLoop();
  loopSession_.Start(sound_, Place());
  if (start_) AudioManager::Play(start_, Place());
}

void LoopingParticleAudio::StopLoop() {
  loopSession_.Stop();
  if (end_) AudioManager::Play(end_, Place());
}

}  // namespace game
