#pragma once

#include "client/flow/screen_parts.h"
#include "client/menus/keys/forge_display.h"
#include "client/toolkit/buttons/animated_button.h"

namespace game {

class CountdownTimer;
class Tooltip;

/// Opens the key that the player gets for nothing every few hours. Until it is ready, the button is disabled and shows
/// a countdown, and a tap explains how long such a key takes.
///
///     FreeKeyButton:
///       keyTimer: Countdown
///       disabledTooltip: Help                            # its text has the variable {TIME}
///       disabledTooltipLocalization: styles/time.yaml
class FreeKeyButton final : public LockableButton, public IEventSender {
 public:
  static constexpr char GACHA_OUTPUT[] = "Gacha";

  void Describe(Fields& fields) override;
  void SetLocked(bool isLocked) override;

 private:
  void OnStart() override;
  void Refresh();
  void OpenKey();

  Ref<CountdownTimer> keyTimer_;
  Ref<Tooltip> disabledTooltip_;
  Ref<TimeLocalizations> disabledTooltipLocalization_;

  Shared<Forge> freeKeyForge_;
  bool isKeyReady_ = false;
};

}  // namespace game
