#include "client/menus/widgets/price_display.h"

#include <algorithm>

#include "client/player/data/player_data_service.h"
#include "engine/assets/codecs.h"
#include "engine/localization/number_format.h"
#include "engine/text/label.h"

namespace game {
namespace {

constexpr Color UNAFFORDABLE_COLOR{1, 0, 0, 1};

}  // namespace

void PriceDisplay::CurrencyDisplay::Describe(Fields& fields) {
  fields.Add("root", Root);
  fields.Add("amountLabel", AmountLabel);
}

void PriceDisplay::CurrencyDisplay::Draw(int32_t price, int32_t owned) {
  if (!Root) return;
  if (!OriginalColor) OriginalColor = AmountLabel->GetColor();
  Root->SetActive(price > 0);
  AmountLabel->SetText(FormatNumber(std::max(price, 0)));
  AmountLabel->SetColor(owned < price ? UNAFFORDABLE_COLOR : *OriginalColor);
}

void PriceDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("hardCurrencyDisplay", hardCurrencyDisplay_);
  fields.Add("softCurrencyDisplay", softCurrencyDisplay_);
  fields.Add("freeDisplay", freeDisplay_);
}

void PriceDisplay::OnCreated() {
  Services::Get<PlayerDataService>().WalletBalanceChanged.Subscribe(this, [this](const auto&) { Redraw(); });
}

void PriceDisplay::OnDataChanged() {
  const Shared<dtos::inventory::WalletBalance> wallet = Services::Get<PlayerDataService>().Data().Wallet();
  hardCurrencyDisplay_.Draw(data_.RequiredHardCurrency, wallet ? wallet->hard_currency() : 0);
  softCurrencyDisplay_.Draw(data_.RequiredSoftCurrency, wallet ? wallet->soft_currency() : 0);
  if (freeDisplay_) freeDisplay_->SetActive(data_.RequiredHardCurrency <= 0 && data_.RequiredSoftCurrency <= 0);
}

}  // namespace game
