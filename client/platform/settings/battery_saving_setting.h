#pragma once

#include "client/platform/settings/game_setting_base.h"

namespace game {

/// Saving is on at step 0. So its analytics values read the wrong way round, but statistics may rely on them.
class BatterySavingSetting final : public GameSettingBase {
 public:
  BatterySavingSetting() : GameSettingBase("BatterySavingSetting", "battery_saving", {"off", "on"}) {}

 private:
  void ApplySetting(int step) override;
};

}  // namespace game
