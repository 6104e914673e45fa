#include "client/units/gacha_sounds.h"

#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"

namespace game {

void GachaVoicePlayer::Describe(Fields& fields) {
  fields.Add("upgradeVoice", upgradeVoice_);
  fields.Add("discoverVoice", discoverVoice_);
}

void GachaVoicePlayer::PlayUpgradeVoice() {
  if (upgradeVoice_ && !IsPlaying()) voiceSession_ = VoiceManager::PlayVoice(upgradeVoice_);
}

void GachaVoicePlayer::PlayDiscoverVoice() {
  if (discoverVoice_) voiceSession_ = VoiceManager::PlayVoice(discoverVoice_);
}

void GachaUnitAudio::Describe(Fields& fields) {
  fields.Add("attackSound", attackSound_);
  fields.Add("PlayAttackSound", &GachaUnitAudio::PlayAttackSound);
  fields.Add("PlayAttackSoundIndex", &GachaUnitAudio::PlayAttackSoundIndex);
}

void GachaUnitAudio::PlayAttackSoundIndex(int index) {
  if (attackSound_) AudioManager::Play(attackSound_, &GetTransform(), index);
}

}  // namespace game
