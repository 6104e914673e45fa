#include "client/menus/widgets/menu_sounds.h"

#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"

namespace game {

void MapNodeSounds::Describe(Fields& fields) {
  fields.Add("completeEffect", completeEffect_);
  fields.Add("unlockEffect", unlockEffect_);
  fields.Add("PlaySoundCompleteEffect", &MapNodeSounds::PlaySoundCompleteEffect);
  fields.Add("PlaySoundUnlockEffect", &MapNodeSounds::PlaySoundUnlockEffect);
}

void MapNodeSounds::PlaySoundCompleteEffect() { AudioManager::Play(completeEffect_); }

void MapNodeSounds::PlaySoundUnlockEffect() { AudioManager::Play(unlockEffect_); }

}  // namespace game
