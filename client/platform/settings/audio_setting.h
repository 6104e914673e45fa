#pragma once

#include "client/platform/settings/game_setting_base.h"
#include "engine/audio/master_mixer_provider.h"

namespace game {

/// What the player hears: nothing (step 0), only effects (1), or music too (2).
class AudioSetting final : public GameSettingBase {
 public:
  AudioSetting() : GameSettingBase("AudioSetting", "audio", {"off", "sfx", "on"}) {}

  /// Applies the current step. Without a provider, applying does nothing.
  void SetProvider(Ref<MasterMixerProvider> soundChannelProvider);

 private:
  enum Step { OFF, EFFECTS_ONLY, ON };

  void ApplySetting(int step) override;

  Ref<MasterMixerProvider> provider_;
};

}  // namespace game
