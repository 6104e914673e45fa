//     AudioAsset:
//       clips: [sword.sound]                  # each variant of each file is one clip
//       channel: sounds/mixer.yaml:Effects    # without it, the player's volume settings don't apply
//       # The rest is optional.
//       volume: 1
//       minPitch: 0.95                        # default 1, like maxPitch
//       maxPitch: 1.05
//       priority: 128                         # lower is more important
//       cooldown: weapons_cooldown.yaml       # a CooldownGroup
//       randomStartingPoints: [0, 12.5]       # in seconds
//       resumePlayingFromLastPosition: false
#pragma once

#include <vector>

#include "engine/assets/asset.h"
#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_mixer.h"
#include "engine/audio/audio_source.h"
#include "engine/audio/cooldown_group.h"

namespace game {

/// One sound of the game, with the way in which `AudioManager` plays it.
class AudioAsset final : public Asset {
 public:
  /// In place of a clip's index: any clip but the one that was played last.
  static constexpr int RANDOM_CLIP = -1;

  struct ClipVariant {
    Ref<AudioClip> Clip;
    int Variant;
  };

  void Describe(Fields& fields) override;

  const std::vector<Ref<AudioClip>>& Clips() const { return clips_; }
  /// The indexes of clips count through the variants of all `Clips`.
  int ClipCount() const;
  /// Throws if there is no such clip.
  ClipVariant GetClip(int index) const;
  /// The index for `RANDOM_CLIP`.
  int PickClip() const;
  float PickPitch() const;

  int Priority() const { return priority_; }
  const Ref<CooldownGroup>& Cooldown() const { return cooldown_; }
  const MixerGroup& Channel() const { return channel_; }
  const std::vector<float>& RandomStartingPoints() const { return randomStartingPoints_; }
  bool ResumePlayingFromLastPosition() const { return resumePlayingFromLastPosition_; }
  float Volume() const { return volume_; }

  // Shared by all who play it.

  int ResumeFromSample = 0;
  int LastPlayedClip = -1;

 private:
  std::vector<Ref<AudioClip>> clips_;
  int priority_ = AudioSource::DEFAULT_PRIORITY;
  Ref<CooldownGroup> cooldown_;
  MixerGroup channel_;
  float minPitch_ = 1;
  float maxPitch_ = 1;
  std::vector<float> randomStartingPoints_;
  bool resumePlayingFromLastPosition_ = false;
  float volume_ = 1;
};

}  // namespace game
