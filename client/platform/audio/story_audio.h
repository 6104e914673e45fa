// The animation of a story scene calls these with an index. One without an asset plays nothing.
//
//     StoryMusicPlayer: {ambientTracks: [sounds/wind.yaml]}
//     StoryNarrativeVoicePlayer: {narrativeVoices: [sounds/line_1.yaml, sounds/line_2.yaml]}
#pragma once

#include <memory>
#include <vector>

#include "client/platform/audio/voice_manager.h"
#include "engine/audio/audio_asset.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Fades the music out when its object starts, and brings it back when it is destroyed.
class StoryMusicPlayer final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  void PlayStoryMusic(int index);

 private:
  static constexpr float FADE_SECONDS = 1;

  void OnStart() override;
  void OnDestroyed() override;

  std::vector<Ref<AudioAsset>> ambientTracks_;
  Ref<AudioAsset> storedMusicAsset_;
};

class StoryNarrativeVoicePlayer final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// Cuts off its own line if that is being spoken.
  void PlayNarrativeVoiceOver(int index);
  bool IsPlaying() const { return voiceSession_ && voiceSession_->Status == VoiceManager::Status::PLAYING; }

 private:
  std::vector<Ref<AudioAsset>> narrativeVoices_;
  std::shared_ptr<VoiceManager::VoiceSession> voiceSession_;
};

}  // namespace game
