#include "client/menus/widgets/top_menu_bar.h"

#include <utility>

#include "client/player/data/player_data_service.h"
#include "client/player/leagues/league_service.h"
#include "client/toolkit/profabs/profab_holder.h"
#include "client/toolkit/text/counting_number.h"
#include "client/toolkit/text/number_text.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/text/label.h"
#include "engine/widgets/button.h"
#include "protocol/campaign_progress.h"

namespace game {
namespace {

/// As long as a screen fades in.
constexpr double FADE_TIME = 0.4;

/// What a menu has shown last, in `App::Global`.
struct SeenAmounts {
  Ref<PlayerDataService> Player;  // empty after a restart, which may bring another account
  Wealth Owned;
  int Rating = 0;
};

SeenAmounts& Seen() { return App::Current().Global<SeenAmounts>(); }

void Show(const Ref<CountingNumber>& display, int number) {
  if (display) display->SetData(number);
}

void ShowAndRemember(const Ref<CountingNumber>& display, int number, int& seen) {
  if (display) display->SetData(seen = number);
}

void SetButtonUsable(const ProfabHolder& holder, bool isUsable) {
  if (const Ref<Button> button = holder.GetComponentInChildren<Button>()) button->SetInteractable(isUsable);
}

}  // namespace

void TopMenuBar::Describe(Fields& fields) {
  fields.Add("backButtonPH", backButtonPH_);
  fields.Add("homeButtonPH", homeButtonPH_);
  fields.Add("campaignProgressLabel", campaignProgressLabel_);
  fields.Add("pvpProgressLabel", pvpProgressLabel_);
  fields.Add("softCurrencyAmountLabel", softCurrencyAmountLabel_);
  fields.Add("hardCurrencyAmountLabel", hardCurrencyAmountLabel_);
  fields.Add("playerProfileButton", playerProfileButton_);
}

void TopMenuBar::OnStart() {
  if (playerProfileButton_) playerProfileButton_->Clicked.Subscribe<&TopMenuBar::OnPlayerProfileClicked>(this);
  Follow<&TopMenuBar::ShowCampaignProgress>(Services::Get<PlayerDataService>().CampaignProgressChanged);
  Start(ShowAmounts());
}

Routine TopMenuBar::ShowAmounts() {
  PlayerDataService& player = Services::Get<PlayerDataService>();
  if (std::exchange(Seen().Player, &player).Get() == &player) {
    Show(softCurrencyAmountLabel_, Seen().Owned.Gold);
    Show(hardCurrencyAmountLabel_, Seen().Owned.Gems);
    Show(pvpProgressLabel_, Seen().Rating);
    co_await Seconds(FADE_TIME);
  }
  Follow<&TopMenuBar::ShowCurrencies>(Services::Get<PlayerDataService>().WalletBalanceChanged);
  Follow<&TopMenuBar::ShowPvPProgress>(Services::Get<LeagueService>().PlayerRatingUpdated);
}

void TopMenuBar::ShowCurrencies() {
  const Wealth owned = Services::Get<PlayerDataService>().Data().GetWealth();
  ShowAndRemember(softCurrencyAmountLabel_, owned.Gold, Seen().Owned.Gold);
  ShowAndRemember(hardCurrencyAmountLabel_, owned.Gems, Seen().Owned.Gems);
}

void TopMenuBar::ShowCampaignProgress() {
  const LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  if (!campaignProgressLabel_) return;
  ShowNumber(*campaignProgressLabel_, GetHighestUnlockedCampaignId(player.CampaignProgress()));
}

void TopMenuBar::ShowPvPProgress() {
  ShowAndRemember(pvpProgressLabel_, Services::Get<LeagueService>().PlayerRating(), Seen().Rating);
}

void TopMenuBar::OnPlayerProfileClicked() {
  SendEvent("ShowPlayer", {{PLAYER_ID, Services::Get<PlayerDataService>().PlayerID()}});
}

void TopMenuBar::ReceiveInput(const std::string&, const EventData&) {
  if (!dataChannel_ || !backButtonPH_ || !homeButtonPH_) return;
  SetButtonUsable(*backButtonPH_, dataChannel_->Get(SHOW_BACK_BUTTON, true));
  SetButtonUsable(*homeButtonPH_, dataChannel_->Get(SHOW_HOME_BUTTON, true));
}

}  // namespace game
