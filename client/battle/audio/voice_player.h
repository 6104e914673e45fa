//     VoicePlayer:
//       deployVoice: cry.yaml       # both are optional
//       deathVoice: groan.yaml
//       playDeployOnStart: true
//       playDeployOnAggro: false    # when it first has a target
//       playDeathOnDestroy: true
#pragma once

#include <memory>

#include "client/battle/view/graphic_parts.h"
#include "client/platform/audio/voice_manager.h"
#include "engine/audio/audio_asset.h"
#include "engine/scene/scene_component.h"

namespace game {

/// A unit's voice. Its lines wait their turn in the `VoiceManager`, and the latest is withdrawn when the unit goes.
class VoicePlayer final : public SceneComponent, public IGraphicsDestructionObserver, public IViewItemInteractor {
 public:
  void Describe(Fields& fields) override;

  void PlayDeployVoice() { Say(deployVoice_); }
  void PlayDeathVoice() { Say(deathVoice_); }
  /// False while its line is still waiting.
  bool IsPlaying() const { return voiceSession_ && voiceSession_->Status == VoiceManager::Status::PLAYING; }

  void BeforeDestroy() override;
  void BeforeDestroyImmediate() override {}

 private:
  void OnStart() override;
  void OnFrame() override;
  void OnDestroyed() override { VoiceManager::RemoveVoice(voiceSession_); }
  void Say(const Ref<AudioAsset>& line);

  Ref<AudioAsset> deployVoice_;
  Ref<AudioAsset> deathVoice_;
  bool playDeployOnStart_ = true;
  bool playDeathOnDestroy_ = true;
  bool playDeployOnAggro_ = false;
  bool hasSpawnOnDeath_ = false;
  bool aggroed_ = false;
  std::shared_ptr<VoiceManager::VoiceSession> voiceSession_;
};

}  // namespace game
