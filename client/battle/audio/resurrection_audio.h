//     ResurrectionAudio:
//       deathVoice: whimper.yaml
//       resurrectionLoop: spirit.yaml
//       resurrected: return.yaml   # for the event "PlayResurrection" of a clip
#pragma once

#include <memory>

#include "client/battle/audio/held_loop.h"
#include "client/platform/audio/voice_manager.h"
#include "engine/audio/audio_asset.h"
#include "engine/scene/scene_component.h"

namespace game {

/// On the graphic that stands for a dead unit until it comes back. All sounds are optional.
class ResurrectionAudio final : public SceneComponent {
 public:
  static constexpr float FADE_SECONDS = 1;

  void Describe(Fields& fields) override;

  void PlayResurrectionLoop() { loopSession_.Start(resurrectionLoop_, &GetTransform(), FADE_SECONDS); }
  void StopResurrectionLoop() { loopSession_.Stop(FADE_SECONDS); }
  void PlayResurrection();

 private:
  void OnStart() override;
  void OnDestroyed() override;

  Ref<AudioAsset> deathVoice_;
  Ref<AudioAsset> resurrectionLoop_;
  Ref<AudioAsset> resurrected_;
  std::shared_ptr<VoiceManager::VoiceSession> voiceSession_;
  HeldLoop loopSession_;
};

}  // namespace game
