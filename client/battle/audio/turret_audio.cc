/*
 * Derives a turret's sounds from the state that it is shown: a shot when it fired, and a loop for
 * as long as its angles change between updates. Destruction sets a flag that keeps later updates
 * from starting the loop again.
 */
#include "client/battle/audio/turret_audio.h"

#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"

namespace game {

void TurretAudio::Describe(Fields& fields) {
  fields.Add("attackSound", attackSound_);
  fields.Add("destructionSound", destructionSound_);
  fields.Add("rotationSound", rotationSound_);
  fields.Add("PlayAttackSound", &TurretAudio::PlayAttackSound);
  fields.Add("PlayDestructionSound", &TurretAudio::PlayDestructionSound);
}

void TurretAudio::PlayAttackSound() {
  if (attackSound_) AudioManager::Play(attackSound_, &GetTransform());
}

void TurretAudio::PlayDestructionSound() {
  if (destructionSound_) AudioManager::Play(destructionSound_, &GetTransform());
}

void TurretAudio::UpdateVisuals(float yaw, float pitch, bool fired) {
  if (fired) PlayAttackSound();
  // A wreck may get one last update, and none after it that would stop the loop.
  const bool isRotating = !isWrecked_ && (yaw != lastYaw_ || pitch != lastPitch_);
  // With the pitch at 0 and yaws of 10, 12 and 12, the loop starts, goes on and stops.
  isRotating ? StartLoop() : StopLoop();
  lastYaw_ = yaw;
  lastPitch_ = pitch;
}

void TurretAudio::BeforeDestroy() {
  isWrecked_ = true;
  PlayDestructionSound();
  StopLoop();
}

}  // namespace game
