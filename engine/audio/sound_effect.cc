/*
 * Passes an object's start, its destruction and calls by events on to `AudioManager`, which plays
 * the chosen asset. Start and destruction leave the choice of the clip to the asset, while an
 * event can also name one by its index.
 */
#include "engine/audio/sound_effect.h"

#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"

namespace game {

void SoundEffect::Describe(Fields& fields) {
  fields.Add("soundEffect", soundEffect_);
  fields.Add("playOnTransform", playOnTransform_);
  fields.Add("playOnStart", playOnStart_);
  fields.Add("playOnDestroy", playOnDestroy_);
  fields.Add("PlaySoundEffect", &SoundEffect::PlaySoundEffect);
  fields.Add("PlaySoundEffectIndex", &SoundEffect::PlaySoundEffectIndex);
}

void SoundEffect::PlaySoundEffectIndex(int index) {
  if (soundEffect_) AudioManager::Play(soundEffect_, playOnTransform_ ? &GetTransform() : nullptr, index);
}

void SoundEffect::OnStart() {
  if (playOnStart_) PlaySoundEffect();
}

void SoundEffect::OnDestroyed() {
  if (playOnDestroy_) PlaySoundEffect();
}

}  // namespace game
