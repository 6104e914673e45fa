#include "client/menus/store/store_widgets.h"

#include "client/player/data/player_data_service.h"
#include "client/player/store/store_service.h"
#include "client/toolkit/displays/pass_on.h"
#include "client/toolkit/text/number_text.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"
#include "engine/text/label.h"
#include "engine/widgets/button.h"
#include "simulation/entities/entity_library.h"

namespace game {

void CurrencyProductStyle::Describe(Fields& fields) {
  LibraryEntry::Describe(fields);
  fields.Add("icon", Icon);
}

void OpenStoreButton::Describe(Fields& fields) {
  ButtonFacade::Describe(fields);
  fields.Add("category", category_);
}

void OpenStoreButton::OnButtonClick() {
  ButtonFacade::OnButtonClick();
  SendEvent(OUTPUT, {{STORE_CATEGORY_PARAMETER, category_}});
}

// ---- PurchaseButton

void PurchaseButton::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("leftLabel", leftLabel_);
  fields.Add("rightLabel", rightLabel_);
}

void PurchaseButton::OnCreated() {
  Follow<&PurchaseButton::ShowAffordability>(Services::Get<PlayerDataService>().WalletBalanceChanged);
}

void PurchaseButton::OnDataChanged() {
  ShowNumber(*leftLabel_, data_.Gold);
  ShowNumber(*rightLabel_, data_.Gems);
  ShowAffordability();
}

void PurchaseButton::SetInteractable(bool isInteractable) { GetComponent<Button>()->SetInteractable(isInteractable); }

void PurchaseButton::ShowAffordability() {
  const Wealth owned = Services::Get<PlayerDataService>().Data().GetWealth();
  const Ref<Animator> animator = GetComponent<Animator>();
  animator->SetBool("LeftContentVisible", data_.Gold > 0);
  animator->SetBool("LeftContentActive", owned.Gold >= data_.Gold);
  animator->SetBool("RightContentVisible", data_.Gems > 0);
  animator->SetBool("RightContentActive", owned.Gems >= data_.Gems);
  animator->SetBool("IsReady", true);
}

// ---- StoreUnitPortrait

void StoreUnitPortrait::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("soldOutLabel", soldOutLabel_);
}

void StoreUnitPortrait::OnCreated() {
  Services::Get<StoreService>().PurchasedAmountChanged.Subscribe<&StoreUnitPortrait::ShowSoldOut>(this);
}

void StoreUnitPortrait::OnDataChanged() {
  ShowSoldOut();
  if (!data_) return;
  const PlayerDataService& player = Services::Get<PlayerDataService>();
  const Shared<Entity> unit(Shared<Entity>(), player.Blueprints()->Get(data_->Stored().id()));  // outlives every screen
  PassOn(unit, *this);
}

void StoreUnitPortrait::ShowSoldOut() {
  if (soldOutLabel_ && data_) {
    soldOutLabel_->SetActive(Services::Get<StoreService>().GetRemainingProductAmount(*data_) < 1);
  }
}

}  // namespace game
