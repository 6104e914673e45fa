/*
 * Plays a voice line and starts a loop when the component starts, and ends both when it is
 * destroyed. The loop can also be switched by name through the registered methods.
 */
#include "client/battle/audio/resurrection_audio.h"

#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"

namespace game {

void ResurrectionAudio::Describe(Fields& fields) {
  fields.Add("deathVoice", deathVoice_);
  fields.Add("resurrectionLoop", resurrectionLoop_);
  fields.Add("resurrected", resurrected_);
  fields.Add("PlayResurrectionLoop", &ResurrectionAudio::PlayResurrectionLoop);
  fields.Add("StopResurrectionLoop", &ResurrectionAudio::StopResurrectionLoop);
  fields.Add("PlayResurrection", &ResurrectionAudio::PlayResurrection);
}

void ResurrectionAudio::PlayResurrection() {
  if (resurrected_) AudioManager::Play(resurrected_, &GetTransform());
}

void ResurrectionAudio::OnStart() {
  if (deathVoice_) voiceSession_ = VoiceManager::PlayVoice(deathVoice_);
  PlayResurrectionLoop();
}

void ResurrectionAudio::OnDestroyed() {
  VoiceManager::RemoveVoice(voiceSession_);
  // `HeldLoop` declares no destructor that would stop the sound, so it is done here.
  StopResurrectionLoop();
}

}  // namespace game
