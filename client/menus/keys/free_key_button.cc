#include "client/menus/keys/free_key_button.h"

#include <utility>

#include "base/log.h"
#include "client/menus/keys/key_styles.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/text/timer_displays.h"
#include "client/toolkit/tooltips/tooltip.h"
#include "engine/core/clock.h"
#include "protocol/countdowns.h"

namespace game {

void FreeKeyButton::Describe(Fields& fields) {
  LockableButton::Describe(fields);
  fields.Add("keyTimer", keyTimer_);
  fields.Add("disabledTooltip", disabledTooltip_);
  fields.Add("disabledTooltipLocalization", disabledTooltipLocalization_);
}

void FreeKeyButton::OnStart() {
  Clicked.Subscribe<&FreeKeyButton::OpenKey>(this);
  keyTimer_->TimerDone.Subscribe<&FreeKeyButton::Refresh>(this);
  Follow<&FreeKeyButton::Refresh>(Services::Get<PlayerDataService>().ForgesUpdated);
}

void FreeKeyButton::SetLocked(bool isLocked) {
  LockableButton::SetLocked(isLocked);
  Refresh();
}

void FreeKeyButton::Refresh() {
  freeKeyForge_ = Services::Get<PlayerDataService>().Data().GetFreeKeyForge();
  if (!freeKeyForge_) {
    Log::Warning("[FreeKeyButton] didn't have required Forge data to determine if free key is ready!");
  }
  const bool isUsable = freeKeyForge_ && !GetLocked();
  isKeyReady_ = isUsable && IsReadyToUse(*freeKeyForge_, Time().UtcNow());
  SetDisabled(!isKeyReady_);
  keyTimer_->Owner().SetActive(isUsable && !isKeyReady_);
  disabledTooltip_->Owner().SetActive(isUsable && !isKeyReady_);
  if (!isUsable || isKeyReady_) return;

  keyTimer_->SetEndTime(freeKeyForge_->At + std::chrono::seconds(freeKeyForge_->Message.timeout()));
  const Shared<core::GachaKey> key = PlayerKeys::GetKey(freeKeyForge_->Message.keyid());
  if (!key) return;
  TooltipData& help = *disabledTooltip_->ContentData();
  help.TextVariables = TellTime(help.TooltipTextTerm.Key, *disabledTooltipLocalization_, key->forgetime()).Variables;
}

void FreeKeyButton::OpenKey() {
  if (!std::exchange(isKeyReady_, false)) return;
  Services::Get<PlayerDataService>().Open(freeKeyForge_->Message.id());
  SendEvent(GACHA_OUTPUT);
}

}  // namespace game
