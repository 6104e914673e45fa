#include "client/platform/audio/music_interruptor_service.h"

#include "client/platform/settings/audio_setting.h"
#include "client/platform/settings/game_settings.h"
#include "engine/app/routine_runner.h"
#include "engine/audio/decibels.h"

namespace game {

void MusicInterruptorService::SetProvider(Ref<MasterMixerProvider> soundChannelProvider) {
  provider_ = std::move(soundChannelProvider);
  updateRunner_.Stop();
  updateRunner_ = RoutineRunner::Run(CheckForMusic());
}

Routine MusicInterruptorService::CheckForMusic() {
  constexpr double INTERVAL_SECONDS = 2;
  bool wasMusicPlaying = false;
  while (provider_) {
    const bool isPlaying = IsMusicPlaying();
    if (isPlaying != wasMusicPlaying && GameSettings::Get<AudioSetting>().UseDefaultSetting()) {
      provider_->MasterMixer->SetParameter(provider_->MusicVolumeName, isPlaying ? SILENT_LEVEL : 0);
    }
    wasMusicPlaying = isPlaying;
    co_await RealSeconds(INTERVAL_SECONDS);
  }
}

}  // namespace game
