// The main scene holds the manager:
//
//     AudioManager: {mixer: sounds/mixer.yaml}
//
// The mixer must have the parameters "MasterVolume", "MusicVolume" and "EffectsVolume".
#pragma once

#include <string_view>
#include <vector>

#include "engine/audio/audio_asset.h"
#include "engine/audio/audio_mixer.h"
#include "engine/audio/audio_player.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Plays the game's sounds on a pool of players, and keeps the player's three volumes. While no manager is ready, plays
/// return null, volumes read as 0, and setting them does nothing.
class AudioManager final : public SceneComponent {
 public:
  /// For every sound that has a place in the world.
  static constexpr float SPATIAL_BLEND = 0.7f;
  static constexpr int INITIAL_AUDIO_PLAYERS = 50;

  void Describe(Fields& fields) override;

  static bool IsInstanceReady() { return FindReady() != nullptr; }

  /// The sound follows the transform, or is flat without one. If there is no asset or no clip, or its cooldown refuses,
  /// the session has finished already. Throws for an index that the asset's clips don't have.
  static AudioSession Play(const Ref<AudioAsset>& asset, Transform* playOnTransform = nullptr,
                           int clip = AudioAsset::RANDOM_CLIP);
  static AudioSession Play(const Ref<AudioAsset>& asset, Vector3 position, int clip = AudioAsset::RANDOM_CLIP);
  /// `fadeSeconds` is the real time of a fade to full volume, so a softer asset takes less.
  static AudioSession Loop(const Ref<AudioAsset>& asset, Transform* playOnTransform = nullptr,
                           int clip = AudioAsset::RANDOM_CLIP, float fadeSeconds = 0);
  static AudioSession Loop(const Ref<AudioAsset>& asset, Vector3 position, int clip = AudioAsset::RANDOM_CLIP,
                           float fadeSeconds = 0);

  // From 0 (silent) to 1 (the level in the mixer's file), evenly in decibels. They are kept in the device's settings.

  static float MasterVolume() { return GetVolume(MASTER); }
  static void SetMasterVolume(float volume) { SetVolume(MASTER, volume); }
  static float MusicVolume() { return GetVolume(MUSIC); }
  static void SetMusicVolume(float volume) { SetVolume(MUSIC, volume); }
  static float EffectsVolume() { return GetVolume(EFFECTS); }
  static void SetEffectsVolume(float volume) { SetVolume(EFFECTS, volume); }

  /// The volume for a level in decibels, where `initial` is the level of volume 1.
  static float GetVolume01(float current, float initial);
  /// The level in decibels for a volume.
  static float GetAttentuation(float volume, float initial);

 private:
  friend class AudioPlayer;

  struct VolumeControl {
    std::string_view Parameter;
    std::string_view SettingsKey;
  };
  static constexpr VolumeControl MASTER = {"MasterVolume", "master_volume"};
  static constexpr VolumeControl MUSIC = {"MusicVolume", "music_volume"};
  static constexpr VolumeControl EFFECTS = {"EffectsVolume", "effects_volume"};

  static AudioManager* FindReady();
  static AudioSession PlayRequest(AudioPlayer::Request request);
  static float GetVolume(const VolumeControl& control);
  static void SetVolume(const VolumeControl& control, float volume);

  void OnEnabled() override;

  Ref<AudioPlayer> CreatePlayer();
  Ref<AudioPlayer> TakePlayer();
  void ReturnToPool(AudioPlayer* player);

  Ref<AudioMixer> mixer_;
  Ref<SceneObject> playerHolder_;
  std::vector<Ref<AudioPlayer>> pool_;  // the idle players
  int audioPlayerCount_ = 0;
};

}  // namespace game
