/*
 * Plays sounds on pooled players and turns volumes from 0 to 1 into levels of the mixer. The
 * static calls reach the manager through a global of the app that `OnEnabled` fills. A request
 * takes a player out of the pool, which grows if it is empty, and `ReturnToPool` puts the player
 * back. A volume goes both to the mixer and to the device's settings, from which the next manager
 * restores it.
 */
#include "engine/audio/audio_manager.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <utility>

#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/audio/decibels.h"

namespace game {
namespace {

struct AudioManagerInstance {
  Ref<AudioManager> Manager;
};

/// A damaged setting may hold what is not a number, which becomes 0.
float ClampPlayerVolume(float volume) { return volume > 0 ? std::min(volume, 1.0f) : 0; }

}  // namespace

void AudioManager::Describe(Fields& fields) { fields.Add("mixer", mixer_); }

AudioSession AudioManager::Play(const Ref<AudioAsset>& asset, Transform* playOnTransform, int clip) {
  return PlayRequest({asset, clip, std::nullopt, playOnTransform});
}

AudioSession AudioManager::Play(const Ref<AudioAsset>& asset, Vector3 position, int clip) {
  return PlayRequest({asset, clip, position, nullptr});
}

AudioSession AudioManager::Loop(const Ref<AudioAsset>& asset, Transform* playOnTransform, int clip, float fadeSeconds) {
  return PlayRequest({asset, clip, std::nullopt, playOnTransform, true, fadeSeconds});
}

AudioSession AudioManager::Loop(const Ref<AudioAsset>& asset, Vector3 position, int clip, float fadeSeconds) {
  return PlayRequest({asset, clip, position, nullptr, true, fadeSeconds});
}

// Without a range above silence there is nothing to divide by, so the volume is 0. With an initial
// level of 0, a current level of -40 gives 40 / 80 = 0.5.
float AudioManager::GetVolume01(float current, float initial) {
  return initial == SILENT_LEVEL ? 0 : (current - SILENT_LEVEL) / (initial - SILENT_LEVEL);
}

// The inverse of `GetVolume01`. For an initial level of -4, volume 0.5 gives 76 * 0.5 - 80 = -42,
// and volume 0 gives -80.
float AudioManager::GetAttentuation(float volume, float initial) {
  return (initial - SILENT_LEVEL) * ClampPlayerVolume(volume) + SILENT_LEVEL;
}

AudioManager* AudioManager::FindReady() {
  App& app = App::Current();
  AudioManager* manager = app.Global<AudioManagerInstance>().Manager.Get();
  // While its object is being deactivated, other components may be told before the manager is.
  return app.IsRunning() && manager && manager->IsActiveAndEnabled() && manager->Owner().IsActive() ? manager : nullptr;
}

AudioSession AudioManager::PlayRequest(AudioPlayer::Request request) {
  AudioManager* manager = FindReady();
  if (!manager) return nullptr;
  // A wrong index must throw before a player has left the pool.
  if (request.Clip != AudioAsset::RANDOM_CLIP && request.Asset && request.Asset->ClipCount() > 0) {
    request.Asset->GetClip(request.Clip);
  }
  // A target's present position replaces the request's own. A flat sound has neither, so its
  // position stays empty.
  if (request.Target) request.Position = request.Target->Position();
  return manager->TakePlayer()->Play(request);
}

float AudioManager::GetVolume(const VolumeControl& control) {
  const AudioManager* manager = FindReady();
  if (!manager) return 0;
  const AudioMixer& mixer = *manager->mixer_;
  return GetVolume01(mixer.GetParameter(control.Parameter), mixer.GetAuthoredParameter(control.Parameter));
}

void AudioManager::SetVolume(const VolumeControl& control, float volume) {
  const AudioManager* manager = FindReady();
  if (!manager) return;
  // Not the level at the manager's start: the mixer outlives it, so each new manager would lower the volume again.
  AudioMixer& mixer = *manager->mixer_;
  mixer.SetParameter(control.Parameter, GetAttentuation(volume, mixer.GetAuthoredParameter(control.Parameter)));
  // The settings hold the volume and not the level in decibels, so a saved 0.5 still means half
  // the range if the mixer's file gets another level.
  App::Current().GetDevice().Settings().SetFloat(control.SettingsKey, ClampPlayerVolume(volume));
}

// It gets ready here and not in `OnStart`, because components that start before it may already play sounds.
void AudioManager::OnEnabled() {
  Ref<AudioManager>& instance = App::Current().Global<AudioManagerInstance>().Manager;
  // When the same manager is enabled again, its pool is there already and must not be filled
  // twice.
  if (instance.Get() == this) return;
  if (instance) return Log::Warning("[AudioManager] instance already exists!");
  // This has to come before the volumes are restored, because `SetVolume` finds the manager
  // through it.
  instance = this;

  playerHolder_ = SceneObject::Create("AudioPlayers", &Owner());
  for (int i = 0; i < INITIAL_AUDIO_PLAYERS; ++i) pool_.push_back(CreatePlayer());
  const SettingsStore& settings = App::Current().GetDevice().Settings();
  for (const VolumeControl& control : {MASTER, MUSIC, EFFECTS}) {
    // Without a saved volume, the mixer keeps the level that it has.
    if (settings.Has(control.SettingsKey)) SetVolume(control, settings.GetFloat(control.SettingsKey, 1));
  }
}

Ref<AudioPlayer> AudioManager::CreatePlayer() {
  const Ref<SceneObject> object =
      SceneObject::Create(fmt::format("AudioPlayer-{}", ++audioPlayerCount_), playerHolder_.Get());
  const Ref<AudioPlayer> player = object->AddComponent<AudioPlayer>();
  // The players need a way back to the pool that they belong to.
  player->manager_ = this;
  object->SetActive(false);
  return player;
}

Ref<AudioPlayer> AudioManager::TakePlayer() {
  // When all 50 first players are busy, the pool grows by one, so a sound isn't dropped for want
  // of a player.
  if (pool_.empty()) pool_.push_back(CreatePlayer());
  const Ref<AudioPlayer> player = std::move(pool_.back());
  pool_.pop_back();
  player->Owner().SetActive(true);
  return player;
}

// The player must not be in the pool already, or two sounds could later be given the same one.
void AudioManager::ReturnToPool(AudioPlayer* player) {
  pool_.emplace_back(player);
  player->Owner().SetActive(false);
}

}  // namespace game
