#pragma once

#include <functional>
#include <utility>

#include "engine/audio/master_mixer_provider.h"
#include "engine/core/routine_scheduler.h"

namespace game {

/// Silences the game's music while another application plays audio, unless the player has chosen an audio setting.
class MusicInterruptorService final : public Object {
 public:
  /// Neither Android nor a desktop tells whether another application plays, so there the query is empty.
  explicit MusicInterruptorService(std::function<bool()> isOtherAudioPlaying = {})
      : isOtherAudioPlaying_(std::move(isOtherAudioPlaying)) {}

  bool IsMusicPlaying() const { return isOtherAudioPlaying_ && isOtherAudioPlaying_(); }
  /// Starts the checks.
  void SetProvider(Ref<MasterMixerProvider> soundChannelProvider);

 private:
  Routine CheckForMusic();

  std::function<bool()> isOtherAudioPlaying_;
  Ref<MasterMixerProvider> provider_;
  RoutineHandle updateRunner_;
};

}  // namespace game
