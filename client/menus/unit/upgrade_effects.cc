#include "client/menus/unit/upgrade_effects.h"

#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"

namespace game {

void UpgradeEffects::Describe(Fields& fields) {
  fields.Add("levelSound", levelSound_);
  fields.Add("rankSound", rankSound_);
  fields.Add("upgraded", upgraded_);
  fields.Add("rankedUp", rankedUp_);
}

void UpgradeEffects::OnUnitUpgraded(bool rankUp) {
  const Ref<AudioAsset>& sound = rankUp ? rankSound_ : levelSound_;
  if (sound) AudioManager::Play(sound);
  upgraded_.Raise();
  if (rankUp) rankedUp_.Raise();
}

}  // namespace game
