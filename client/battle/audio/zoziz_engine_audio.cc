/*
 * Plays an engine's one-shot sounds: a flat one at the start, one on destruction, and others that
 * follow from its visual updates. Turning is measured against the angle at which it was last
 * heard, not against the previous update, so slow turns add up.
 */
#include "client/battle/audio/zoziz_engine_audio.h"

#include <cmath>

#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"
#include "engine/math/scalars.h"

namespace game {

void ZozizEngineAudio::Describe(Fields& fields) {
  fields.Add("deploySound", deploySound_);
  fields.Add("turnSound", turnSound_);
  fields.Add("attackSound", attackSound_);
  fields.Add("destructionSound", destructionSound_);
  fields.Add("PlayDeploySound", &ZozizEngineAudio::PlayDeploySound);
  fields.Add("PlayAttackSound", &ZozizEngineAudio::PlayAttackSound);
  fields.Add("PlayDestructionSound", &ZozizEngineAudio::PlayDestructionSound);
}

void ZozizEngineAudio::PlayDeploySound() {
  if (deploySound_) AudioManager::Play(deploySound_);
}

void ZozizEngineAudio::PlayAttackSound() {
  if (attackSound_) AudioManager::Play(attackSound_, &GetTransform());
}

void ZozizEngineAudio::PlayDestructionSound() {
  if (destructionSound_) AudioManager::Play(destructionSound_, &GetTransform());
}

void ZozizEngineAudio::UpdateVisuals(const Visuals& visuals) {
  if (visuals.Fired) PlayAttackSound();
  if (!lastHeardAngle_) lastHeardAngle_ = visuals.Angle;
  // After 10 degrees, an update to 12 is silent and keeps 10 as the reference. The next one to 13
  // reaches the 3 degrees and plays.
  if (std::abs(ToSignedAngleDegrees(visuals.Angle - *lastHeardAngle_)) < DEGREES_PER_TURN_SOUND) return;
  lastHeardAngle_ = visuals.Angle;
  if (turnSound_) AudioManager::Play(turnSound_, &GetTransform());
}

}  // namespace game
