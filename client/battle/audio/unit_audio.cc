/*
 * Plays one-shot sounds for units and buildings, and skips those without an asset. The calls come
 * from three sides: the methods that are registered by name, the component's own start and
 * destruction, and health updates. `OnHitAudio` is the one class here that remembers something
 * between calls, namely the lowest health so far.
 */
#include "client/battle/audio/unit_audio.h"

#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"

namespace game {

void BaseUnitAudio::Describe(Fields& fields) {
  fields.Add("attackSound", attackSound_);
  fields.Add("deploySound", deploySound_);
  fields.Add("deathSound", deathSound_);
  fields.Add("playDeployOnStart", playDeployOnStart_);
  fields.Add("playDeathOnDestroy", playDeathOnDestroy_);
  fields.Add("PlayDeploySound", &BaseUnitAudio::PlayDeploySound);
  fields.Add("PlayAttackSound", &BaseUnitAudio::PlayAttackSound);
  fields.Add("PlayAttackSoundIndex", &BaseUnitAudio::PlayAttackSoundIndex);
  fields.Add("PlayDeathSound", &BaseUnitAudio::PlayDeathSound);
}

void BaseUnitAudio::PlayDeploySound() {
  if (deploySound_) AudioManager::Play(deploySound_);
}

void BaseUnitAudio::PlayAttackSoundIndex(int index) {
  if (attackSound_) AudioManager::Play(attackSound_, &GetTransform(), index);
}

void BaseUnitAudio::PlayDeathSound() {
  if (deathSound_) AudioManager::Play(deathSound_, &GetTransform());
}

void BaseUnitAudio::BeforeDestroy() {
  if (playDeathOnDestroy_) PlayDeathSound();
}

void BaseUnitAudio::OnStart() {
  if (playDeployOnStart_) PlayDeploySound();
}

void DestructionAudio::Describe(Fields& fields) { fields.Add("destructionSound", destructionSound_); }

void DestructionAudio::BeforeDestroy() {
  if (destructionSound_) AudioManager::Play(destructionSound_, &GetTransform());
}

void OnHitAudio::Describe(Fields& fields) { fields.Add("OnHitSound", onHitSound_); }

void OnHitAudio::SetHealth(Fixed health, bool) {
  // Healing leaves the mark alone: with 100, 60, 80 and 70 only the 60 is heard, because 70 isn't
  // below 60.
  if (previousHealth_ && *previousHealth_ <= health) return;
  // The first value only sets the mark, so a unit that appears already damaged makes no sound.
  if (previousHealth_ && onHitSound_) AudioManager::Play(onHitSound_, &GetTransform());
  previousHealth_ = health;
}

void MoveAudio::Describe(Fields& fields) {
  fields.Add("MoveSound", moveSound_);
  fields.Add("PlayMoveSound", &MoveAudio::PlayMoveSound);
}

void MoveAudio::PlayMoveSound() {
  if (moveSound_) AudioManager::Play(moveSound_, &GetTransform());
}

}  // namespace game
