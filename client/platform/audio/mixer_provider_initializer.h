//     MixerProviderInitializer: {channelProvider: sounds/mixer_provider.yaml}     # the boot sequence calls Initialize
#pragma once

#include <string>

#include "engine/scene/scene_component.h"

namespace game {

class Asset;

/// Loads the `MasterMixerProvider` with that UID, and hands it to the audio setting and the `MusicInterruptorService`.
class MixerProviderInitializer final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  void Initialize();

 private:
  static void OnProviderLoaded(const Ref<Asset>& asset);

  std::string channelProvider_;
};

}  // namespace game
