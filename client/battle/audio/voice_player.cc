/*
 * Hands a unit's deploy and death lines to the `VoiceManager` and keeps the session of the latest
 * one. The deploy line can come at the start or with the first target, which `OnFrame` polls for.
 * What `OnStart` learns about the entity decides later whether `BeforeDestroy` speaks.
 */
#include "client/battle/audio/voice_player.h"

#include "base/log.h"
#include "client/battle/view/game_view_item.h"
#include "engine/assets/codecs.h"
#include "engine/scene/scene_object.h"
#include "simulation/abilities/replacing_components.h"
#include "simulation/navigation/target_finder_components.h"

namespace game {

void VoicePlayer::Describe(Fields& fields) {
  fields.Add("deployVoice", deployVoice_);
  fields.Add("deathVoice", deathVoice_);
  fields.Add("playDeployOnStart", playDeployOnStart_);
  fields.Add("playDeathOnDestroy", playDeathOnDestroy_);
  fields.Add("playDeployOnAggro", playDeployOnAggro_);
  fields.Add("PlayDeployVoice", &VoicePlayer::PlayDeployVoice);
  fields.Add("PlayDeathVoice", &VoicePlayer::PlayDeathVoice);
}

void VoicePlayer::Say(const Ref<AudioAsset>& line) {
  if (!line) return;
  // Nobody wants to hear the war cry of a unit after its death.
  if (!IsPlaying()) VoiceManager::RemoveVoice(voiceSession_);
  // A line that is already playing isn't withdrawn. Its session is just replaced here, so
  // `OnDestroyed` no longer reaches it.
  voiceSession_ = VoiceManager::PlayVoice(line);
}

void VoicePlayer::BeforeDestroy() {
  if (playDeathOnDestroy_ && !hasSpawnOnDeath_) PlayDeathVoice();
}

void VoicePlayer::OnStart() {
  if (!ViewItem()) return Log::Warning("[VoicePlayer] There is no view item for: {}", Owner().Name());
  hasSpawnOnDeath_ = ViewItem()->HasComponent<SpawnOnDeathComponent>();
  if (playDeployOnStart_ && !ViewItem()->HasComponent<ResurrectedComponent>()) PlayDeployVoice();
}

void VoicePlayer::OnFrame() {
  if (!playDeployOnAggro_ || aggroed_ || !ViewItem()) return SetEnabled(false);  // it waits for nothing
  const BaseTargetFinder* finder = ViewItem()->GetComponent<MeleeUnitTargetFinderComponent>();
  if (!finder) finder = ViewItem()->GetComponent<RangedUnitTargetFinderComponent>();
  // Once true it stays true, so a second target brings no second cry, and the next frame disables
  // the component.
  aggroed_ = finder && !finder->CurrentTargetID().empty();
  if (aggroed_) PlayDeployVoice();
}

}  // namespace game
