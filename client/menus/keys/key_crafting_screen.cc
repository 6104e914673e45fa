#include "client/menus/keys/key_crafting_screen.h"

#include <utility>

#include "base/log.h"
#include "client/menus/keys/key_styles.h"
#include "client/menus/reveal/gacha_reward_screen.h"
#include "client/menus/store/buy_popups.h"
#include "client/menus/widgets/price_display.h"
#include "client/platform/notifications/notification_service.h"
#include "client/player/data/player_data_service.h"
#include "client/player/store/store_service.h"
#include "client/toolkit/displays/pass_on.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/time_localizations.h"
#include "engine/core/clock.h"
#include "master_data/reward_keys.h"
#include "protocol/countdowns.h"

namespace game {
namespace {

PlayerDataService& Player() { return Services::Get<PlayerDataService>(); }

}  // namespace

void KeyCraftingScreen::Describe(Fields& fields) {
  fields.Add("keyBackgroundNormal", keyBackgroundNormal_);
  fields.Add("keyBackgroundCharging", keyBackgroundCharging_);
  fields.Add("keyOriginLabel", keyOriginLabel_);
  fields.Add("craftButton", craftButton_);
  fields.Add("craftTimeLabel", craftTimeLabel_);
  fields.Add("timeLeft", timeLeft_);
  fields.Add("rushBuyButton", rushBuyButton_);
  fields.Add("rushBuyLabel", rushBuyLabel_);
  fields.Add("rushBuyPrice", rushBuyPrice_);
  fields.Add("rushKeyTerm", rushKeyTerm_);
  fields.Add("buyKeyTerm", buyKeyTerm_);
  fields.Add("nextZozizButton", nextZozizButton_);
  fields.Add("nextBattleButton", nextBattleButton_);
  fields.Add("loadingIndicator", loadingIndicator_);
  fields.Add("anotherKeyCraftingIndicator", anotherKeyCraftingIndicator_);
  fields.Add("timeLocalizations", timeLocalizations_);
  fields.Add("keyStyles", keyStyles_);
  fields.Add("Craft", &KeyCraftingScreen::Craft);
  fields.Add("RushOrBuy", &KeyCraftingScreen::RushOrBuy);
}

void KeyCraftingScreen::ReceiveInput(const std::string& inputEvent, const EventData& eventData) {
  if (inputEvent == CONTINUE_INPUT) return;
  if (inputEvent == CANCEL_INPUT) return Close();
  if (inputEvent != CONTINUE_TRANSACTION_INPUT) return Fill(eventData);

  const PurchaseResult result = eventData->Get(PURCHASE_RESULT_PARAMETER, PurchaseResult::Failed);
  if (result != PurchaseResult::Success) return SendEvent(CLOSE_EVENT, {{PURCHASE_RESULT_PARAMETER, result}});
  if (const auto action = std::exchange(currentTransaction_, nullptr)) (this->*action)();
}

void KeyCraftingScreen::Fill(const EventData& eventData) {
  key_ = eventData->Get(KEY_PARAMETER);
  forge_ = eventData->Get(FORGE_PARAMETER);
  storeHcCost_ = eventData->Get(BUY_COST_PARAMETER, -1);
  if (!key_) return Log::Error("[KeyCraftingScreen] There is no key to show.");
  Log::Info("[KeyCraftingScreen] {}", key_->id());

  keyStyles_->SetKeyOriginLabel(*key_, *keyOriginLabel_);
  PassOn(key_, *this);
  rushBuyLabel_->SetTerm((forge_ ? rushKeyTerm_ : buyKeyTerm_).Key);
  shownSeconds_ = -1;
  ShowButtons();
}

void KeyCraftingScreen::RefreshForge() {
  if (forge_) forge_ = Player().Data().GetForge(forge_->Message.id());
}

void KeyCraftingScreen::FlowUpdate(bool active) {
  if (!key_) return;
  RefreshForge();
  // The key is ready, or was opened on another device. A purchase of gems above the dialog ends first.
  const bool isDone = forge_ && (forge_->Message.keyid() != key_->id() || IsReadyToUse(*forge_, Time().UtcNow()));
  if (isDone && active && !work_.IsRunning()) return Close();
  ShowButtons();
}

bool KeyCraftingScreen::IsWaitingForServer() const {
  return work_.IsRunning() && (Player().ForgeWork.IsWaiting() || Player().KeyOpening.IsWaiting());
}

void KeyCraftingScreen::ShowButtons() {
  const bool isIdle = !work_.IsRunning();
  const bool isBonus = key_->type() == core::Bonus;
  const bool isCharging = forge_ && IsCrafting(*forge_, Time().UtcNow());
  const bool isAnotherCharging = forge_ && !isCharging && Player().FindChargingForge(forge_->Message.type());
  loadingIndicator_->SetActive(IsWaitingForServer());
  keyBackgroundCharging_->SetActive(isCharging);
  keyBackgroundNormal_->SetActive(!isCharging);
  craftButton_->SetActive(isIdle && forge_ && !isCharging && !isAnotherCharging);
  timeLeft_->SetActive(isIdle && isCharging);
  craftTimeLabel_->Owner().SetActive(isIdle && forge_ && !isAnotherCharging);
  rushBuyButton_->SetActive(isIdle && !isBonus && (forge_ || storeHcCost_ >= 0));
  nextZozizButton_->SetActive(isBonus && IsPvE(*key_));
  nextBattleButton_->SetActive(isBonus && !IsPvE(*key_));
  anotherKeyCraftingIndicator_->SetActive(isIdle && isAnotherCharging);
  ShowTimeAndPrice();
}

void KeyCraftingScreen::ShowTimeAndPrice() {
  const int32_t seconds = forge_ ? PlayerKeys::GetSecondsLeft(*forge_) : 0;
  if (std::exchange(shownSeconds_, seconds) == seconds) return;
  craftTimeLabel_->SetLocalizedString(timeLocalizations_->Translate(std::chrono::seconds(seconds)));
  rushBuyPrice_->SetData({.Gems = forge_ ? PlayerKeys::GetRushPrice(*forge_) : storeHcCost_});
}

void KeyCraftingScreen::Craft() {
  if (work_.IsRunning()) return;
  Log::Info("[KEY CRAFTING] Charge forge {0}.", forge_->Message.id());
  Player().StartCharging(forge_->Message.id());
  // Now the player sees what notifications are good for.
  if (key_->type() != core::Training) Services::Get<NotificationService>().RegisterForNotifications();
  work_ = Start(AwaitCharge());
}

Routine KeyCraftingScreen::AwaitCharge() {
  while (Player().ForgeWork.IsUnanswered()) co_await NextFrame();
  SendEvent(CLOSE_EVENT);
}

void KeyCraftingScreen::RushOrBuy() {
  if (work_.IsRunning()) return;
  forge_ ? Rush() : Buy();
}

void KeyCraftingScreen::Rush() {
  Log::Info("[KEY CRAFTING] Rush forge {0}.", forge_->Message.id());
  if (!HasHardCurrency(PlayerKeys::GetRushPrice(*forge_), &KeyCraftingScreen::Rush)) return;
  Player().Rush(forge_->Message.id());
  work_ = Start(AwaitRush());
}

Routine KeyCraftingScreen::AwaitRush() {
  while (Player().ForgeWork.IsUnanswered()) co_await NextFrame();
  RefreshForge();
  if (!IsReadyToUse(*forge_, Time().UtcNow())) co_return;  // the gems didn't suffice
  Player().Open(forge_->Message.id());
  SendEvent(GACHA_EVENT);
}

void KeyCraftingScreen::Buy() {
  Log::Info("[KEY CRAFTING] Buy key {0}.", key_->id());
  if (!HasHardCurrency(storeHcCost_, &KeyCraftingScreen::Buy)) return;
  dtos::store::Purchase purchase;
  purchase.set_id(key_->id());
  purchase.set_expectedprice(storeHcCost_);
  // The service's request outlives the dialog, so a key that is still being bought can't be bought again.
  Player().KeyOpening.Ask(msgtypes::Purchase, std::move(purchase), {msgtypes::GachaReward});
  work_ = Start(AwaitPurchase());
}

Routine KeyCraftingScreen::AwaitPurchase() {
  const ServerRequest& opening = Player().KeyOpening;
  while (opening.IsUnanswered()) co_await NextFrame();
  const auto* reward = opening.Answer<dtos::inventory::GachaReward>();
  if (!reward) co_return SendEvent(PURCHASE_FAILED_EVENT);
  SendEvent(GACHA_EVENT, {{GachaRewardScreen::GACHA_REWARD_PARAMETER,
                           std::make_shared<const dtos::inventory::GachaReward>(*reward)}});
}

bool KeyCraftingScreen::HasHardCurrency(int32_t price, void (KeyCraftingScreen::*action)()) {
  const int32_t missing = Player().GetMissingHardCurrency(price);
  if (missing == 0) return true;
  currentTransaction_ = action;
  SendEvent(PURCHASE_CURRENCY_EVENT, {{InsufficientHardCurrencyPopup::PRODUCT_PARAMETER,
                                       Services::Get<StoreService>().GetCheapestHardCurrencyPack(missing)}});
  return false;
}

void KeyCraftingScreen::Close() {
  if (!IsWaitingForServer()) SendEvent(CLOSE_EVENT);
}

}  // namespace game
