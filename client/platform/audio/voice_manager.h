// The main scene holds it:
//
//     VoiceManager: {}
#pragma once

#include <deque>
#include <memory>

#include "engine/audio/audio_player.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Speaks lines one after another, in the order in which they were asked for.
class VoiceManager final : public SceneComponent {
 public:
  enum class Status { QUEUE, PLAYING, FINISHED };

  struct VoiceSession {
    Ref<AudioAsset> Asset;
    int TicketNumber = 0;
    VoiceManager::Status Status = VoiceManager::Status::QUEUE;
  };

  /// Without a manager the line is never spoken.
  static std::shared_ptr<VoiceSession> PlayVoice(Ref<AudioAsset> asset);
  /// Cuts the line off, or takes it out of the queue. It may be null.
  static void RemoveVoice(const std::shared_ptr<VoiceSession>& session);

 private:
  static Ref<VoiceManager>& Instance();

  void OnEnabled() override;
  void OnFrame() override;
  void OnDestroyed() override { FinishCurrent(); }
  void PlayNext();
  void FinishCurrent();

  std::deque<std::shared_ptr<VoiceSession>> queue_;
  int nextTicket_ = 0;
  std::shared_ptr<VoiceSession> currentVoiceSession_;
  AudioSession currentPlayerSession_;
};

}  // namespace game
