// What a unit's showcase model can be heard with.
#pragma once

#include <memory>

#include "client/platform/audio/voice_manager.h"
#include "engine/audio/audio_asset.h"
#include "engine/scene/scene_component.h"

namespace game {

/// The unit's voice. Both lines are optional.
///
///     GachaVoicePlayer: {upgradeVoice: sounds/voices/hoorah.yaml, discoverVoice: sounds/voices/hail.yaml}
class GachaVoicePlayer final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  bool IsPlaying() const { return voiceSession_ && voiceSession_->Status == VoiceManager::Status::PLAYING; }
  /// Does nothing while it speaks.
  void PlayUpgradeVoice();
  void PlayDiscoverVoice();

 private:
  void OnDestroyed() override { VoiceManager::RemoveVoice(voiceSession_); }

  Ref<AudioAsset> upgradeVoice_;
  Ref<AudioAsset> discoverVoice_;
  std::shared_ptr<VoiceManager::VoiceSession> voiceSession_;
};

/// For the events of the model's clips: `events: [[0.4, PlayAttackSound]]`.
///
///     GachaUnitAudio: {attackSound: battle/sounds/blow.yaml}
class GachaUnitAudio final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void PlayAttackSound() { PlayAttackSoundIndex(AudioAsset::RANDOM_CLIP); }
  void PlayAttackSoundIndex(int index);

  Ref<AudioAsset> attackSound_;
};

}  // namespace game
