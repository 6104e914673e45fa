#include "client/menus/keys/forge_display.h"

#include <cmath>
#include <utility>

#include "base/log.h"
#include "client/menus/keys/key_maker_screen.h"
#include "client/menus/keys/key_styles.h"
#include "client/menus/widgets/price_display.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/displays/pass_on.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/time_localizations.h"
#include "engine/canvas/image.h"
#include "engine/core/clock.h"
#include "engine/widgets/button.h"
#include "protocol/countdowns.h"

namespace game {

void ForgeDisplay::Describe(Fields& fields) {
  MultiStateObjectDisplay::Describe(fields);
  fields.Add("keyStyles", keyStyles_);
  fields.Add("timeLocalizations", timeLocalizations_);
  fields.Add("title", title_);
  fields.Add("titleLabel", titleLabel_);
  fields.Add("Click", &ForgeDisplay::Click);
}

void ForgeDisplay::OnDataChanged() {
  gachaKey_ = data_ && !data_->Message.keyid().empty() ? PlayerKeys::GetKey(data_->Message.keyid()) : nullptr;
  title_->SetActive(gachaKey_ != nullptr);
  GetComponent<Button>()->SetInteractable(gachaKey_ != nullptr);
  if (gachaKey_) keyStyles_->SetKeyOriginLabel(*gachaKey_, *titleLabel_);
  PassOn(gachaKey_, *this);
  MultiStateObjectDisplay::OnDataChanged();
}

void ForgeDisplay::Click() {
  if (ActiveState() && gachaKey_) ActiveState()->Clicked();
}

void ForgeState::OnCreated() { display_ = GetComponentInParents<ForgeDisplay>(); }

void ForgeState::Refresh() {
  if (IsActiveAndEnabled() && display_->GachaKey()) Show();
}

const core::GachaKey& ForgeState::GachaKey() const { return *display_->GachaKey(); }

void ForgeState::ShowTime(DynamicLocalize& label, int32_t seconds) const {
  label.SetLocalizedString(display_->timeLocalizations_->Translate(std::chrono::seconds(seconds)));
}

void ForgeState::ShowCraftingDialog() {
  GetComponentInParents<KeyMakerScreen>()->ShowCraftingDialog(data_, display_->GachaKey());
}

// ---- Its states

bool ForgeEmptyState::IsValid() const { return data_ && data_->Message.keyid().empty(); }

void ForgeCraftState::Describe(Fields& fields) {
  fields.Add("timeRemainingLabel", timeRemainingLabel_);
  fields.Add("craftNowLabel", craftNowLabel_);
  fields.Add("lockIcon", lockIcon_);
}

bool ForgeCraftState::IsValid() const { return data_ && IsReadyToCraft(data_->Message); }

void ForgeCraftState::Show() {
  ShowTime(*timeRemainingLabel_, GachaKey().forgetime());
  OnFrame();
}

void ForgeCraftState::OnFrame() {
  const bool isLocked = Services::Get<PlayerDataService>().FindChargingForge(data_->Message.type()) != nullptr;
  lockIcon_->SetActive(isLocked);
  craftNowLabel_->SetActive(!isLocked);
}

void ForgeCraftingState::Describe(Fields& fields) {
  fields.Add("progressBar", progressBar_);
  fields.Add("timeRemainingLabel", timeRemainingLabel_);
  fields.Add("costLabel", costLabel_);
}

bool ForgeCraftingState::IsValid() const { return data_ && IsCrafting(*data_, Time().UtcNow()); }

void ForgeCraftingState::Show() {
  totalTime_ = GachaKey().forgetime();
  if (totalTime_ < 1) {
    Log::Error("Key '{0}' doesn't have ForgeTime set and forge's timeout isn't zero.", GachaKey().id());
    totalTime_ = data_->Message.timeout();
  }
  shownSeconds_ = -1;
  OnFrame();
}

void ForgeCraftingState::OnFrame() {
  if (!display_->GachaKey()) return;
  const float timeRemaining = TimeRemaining(*data_, Time().UtcNow());
  progressBar_->SetFillAmount(1 - timeRemaining / static_cast<float>(totalTime_));
  const auto seconds = static_cast<int32_t>(std::ceil(timeRemaining));
  if (std::exchange(shownSeconds_, seconds) == seconds) return;
  ShowTime(*timeRemainingLabel_, seconds);
  costLabel_->SetData({.Gems = RushHardCurrencyCost(GachaKey().rushhcostperminute(), seconds)});
}

bool ForgeUseState::IsValid() const { return data_ && IsReadyToUse(*data_, Time().UtcNow()); }

void ForgeUseState::Clicked() { GetComponentInParents<KeyMakerScreen>()->UseKey(data_->Message.id()); }

}  // namespace game
