#include "client/menus/widgets/top_menu_bar.h"

#include "client/player/campaigns/campaign_progress_utils.h"
#include "client/player/data/player_data_service.h"
#include "client/player/leagues/league_service.h"
#include "client/toolkit/profabs/profab_holder.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/localization/number_format.h"
#include "engine/text/label.h"
#include "engine/widgets/button.h"

namespace game {
namespace {

void ShowNumber(const Ref<Label>& label, int number) {
  if (label) label->SetText(FormatNumber(number));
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
  PlayerDataService& player = Services::Get<PlayerDataService>();
  Signal<>& language = App::Current().TranslationsChanged;  // languages group digits differently
  Follow<&TopMenuBar::ShowCurrencies>(player.WalletBalanceChanged, language);
  Follow<&TopMenuBar::ShowCampaignProgress>(player.CampaignProgressChanged, language);
  Follow<&TopMenuBar::ShowPvPProgress>(Services::Get<LeagueService>().PlayerRatingUpdated, language);
  if (playerProfileButton_) playerProfileButton_->Clicked.Subscribe<&TopMenuBar::OnPlayerProfileClicked>(this);
}

void TopMenuBar::ShowCurrencies() {
  const auto wallet = Services::Get<PlayerDataService>().Data().Wallet();
  ShowNumber(softCurrencyAmountLabel_, wallet ? wallet->soft_currency() : 0);
  ShowNumber(hardCurrencyAmountLabel_, wallet ? wallet->hard_currency() : 0);
}

void TopMenuBar::ShowCampaignProgress() {
  const LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  ShowNumber(campaignProgressLabel_, GetHighestUnlockedCampaignId(player.CampaignProgress().get()));
}

void TopMenuBar::ShowPvPProgress() { ShowNumber(pvpProgressLabel_, Services::Get<LeagueService>().PlayerRating()); }

void TopMenuBar::OnPlayerProfileClicked() {
  SendEvent("ShowPlayer", {{PLAYER_ID, Services::Get<PlayerDataService>().PlayerID()}});
}

void TopMenuBar::ReceiveInput(const std::string&, const EventData&) {
  if (!dataChannel_ || !backButtonPH_ || !homeButtonPH_) return;
  SetButtonUsable(*backButtonPH_, dataChannel_->Get(SHOW_BACK_BUTTON, true));
  SetButtonUsable(*homeButtonPH_, dataChannel_->Get(SHOW_HOME_BUTTON, true));
}

}  // namespace game
