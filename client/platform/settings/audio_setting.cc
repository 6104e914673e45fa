#include "client/platform/settings/audio_setting.h"

#include <utility>

#include "engine/audio/decibels.h"

namespace game {

void AudioSetting::SetProvider(Ref<MasterMixerProvider> soundChannelProvider) {
  provider_ = std::move(soundChannelProvider);
  Apply();
}

void AudioSetting::ApplySetting(int step) {
  if (!provider_) return;
  provider_->MasterMixer->SetParameter(provider_->SfxVolumeName, step > OFF ? 0 : SILENT_LEVEL);
  provider_->MasterMixer->SetParameter(provider_->MusicVolumeName, step == ON ? 0 : SILENT_LEVEL);
}

}  // namespace game
