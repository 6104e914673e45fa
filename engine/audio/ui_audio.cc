/*
 * Lets a scene choose a sound by name and plays it through AudioManager on request.
 */
#include "engine/audio/ui_audio.h"

#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"

namespace game {

void UIAudio::Describe(Fields& fields) {
  fields.Add("clickAudio", clickAudio_);
  fields.Add("Play", &UIAudio::Play);
}

void UIAudio::Play() { AudioManager::Play(clickAudio_); }

}  // namespace game
