#include "client/platform/audio/mixer_provider_initializer.h"

#include <exception>

#include "client/content/resource_manager_service.h"
#include "client/platform/audio/music_interruptor_service.h"
#include "client/platform/settings/audio_setting.h"
#include "client/platform/settings/game_settings.h"

namespace game {

void MixerProviderInitializer::Describe(Fields& fields) {
  fields.Add("channelProvider", channelProvider_);
  fields.Add("Initialize", &MixerProviderInitializer::Initialize);
}

void MixerProviderInitializer::Initialize() {
  ResourceManagerService& resources = Services::Get<ResourceManagerService>();
  try {
    // The resource manager owns the callback, because the boot scene may be gone when the asset arrives.
    resources.LoadAsset<Asset>(channelProvider_)->Finished(&resources, OnProviderLoaded);
  } catch (const std::exception& error) {
    Log::Warning("[MixerProviderInitializer] {}", error.what());
    OnProviderLoaded(nullptr);
  }
}

void MixerProviderInitializer::OnProviderLoaded(const Ref<Asset>& asset) {
  const Ref<MasterMixerProvider> provider = asset.As<MasterMixerProvider>();
  if (!provider) return Log::Error("[MixerProviderInitializer] Cannot load SoundChannelProvider EditorAsset");
  GameSettings::Get<AudioSetting>().SetProvider(provider);
  Services::Get<MusicInterruptorService>().SetProvider(provider);
}

}  // namespace game
