#include "client/toolkit/popups/popup_sounds.h"

#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"

namespace game {

void PopupSounds::Describe(Fields& fields) {
  fields.Add("appearEffect", appearEffect_);
  fields.Add("disappearEffect", disappearEffect_);
}

void PopupSounds::OnTransitionStateChanged(OpenState state) {
  if (state == OpenState::Opening && appearEffect_) AudioManager::Play(appearEffect_);
  if (state == OpenState::Closing && disappearEffect_) AudioManager::Play(disappearEffect_);
}

}  // namespace game
