#pragma once

#include <string>

#include "client/platform/game_setting_base.h"
#include "engine/audio/master_mixer_provider.h"

namespace game {

/// What the player hears: nothing (step 0), only effects (1), or music too (2).
class AudioSetting final : public GameSettingBase {
 public:
  AudioSetting() : GameSettingBase("AudioSetting") {}

  std::string AnalyticsKey() const override { return "audio"; }
  std::string AnalyticsValue() const override;

  /// Applies the current step. Without a provider, applying does nothing.
  void SetProvider(Ref<MasterMixerProvider> soundChannelProvider);

 private:
  enum Step { OFF, EFFECTS_ONLY, ON };

  void ApplySetting(int step) override;
  int GetMaxSteps() const override { return ON; }

  Ref<MasterMixerProvider> provider_;
};

}  // namespace game
