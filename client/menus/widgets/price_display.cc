#include "client/menus/widgets/price_display.h"

#include <algorithm>
#include <utility>

#include "client/player/data/player_data_service.h"
#include "client/toolkit/text/number_text.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "engine/text/label.h"

namespace game {
namespace {

constexpr Color UNAFFORDABLE_COLOR{1, 0.52f, 0.45f, 1};

}  // namespace

void PriceDisplay::CurrencyDisplay::Describe(Fields& fields) {
  fields.Add("root", Root);
  fields.Add("amountLabel", AmountLabel);
}

bool PriceDisplay::CurrencyDisplay::Draw(int32_t price, int32_t owned) {
  if (!Root) return true;
  if (!OriginalColor) OriginalColor = AmountLabel->GetColor();
  Root->SetActive(price > 0);
  ShowNumber(*AmountLabel, std::max(price, 0));
  AmountLabel->SetColor(owned < price ? UNAFFORDABLE_COLOR : *OriginalColor);
  return owned >= price;
}

void PriceDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("hardCurrencyDisplay", hardCurrencyDisplay_);
  fields.Add("softCurrencyDisplay", softCurrencyDisplay_);
  fields.Add("freeDisplay", freeDisplay_);
  fields.Add("button", button_);
  fields.Add("unaffordableButton", unaffordableButton_);
}

void PriceDisplay::OnDataChanged() {
  PlayerDataService& player = Services::Get<PlayerDataService>();
  if (!std::exchange(followsWallet_, true)) {
    player.WalletBalanceChanged.Subscribe(this, [this](const auto&) { Redraw(); });
  }
  const Wealth owned = player.Data().GetWealth();
  const bool hasGems = hardCurrencyDisplay_.Draw(data_.Gems, owned.Gems);
  const bool hasGold = softCurrencyDisplay_.Draw(data_.Gold, owned.Gold);
  if (freeDisplay_) freeDisplay_->SetActive(data_.Gems <= 0 && data_.Gold <= 0);
  if (!button_) return;
  if (!affordableButton_) affordableButton_ = button_->GetSprite();
  button_->SetSprite(hasGems && hasGold ? affordableButton_ : unaffordableButton_);
}

}  // namespace game
