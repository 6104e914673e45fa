#include "client/menus/seasons/season_screens.h"

#include <algorithm>
#include <memory>

#include "base/log.h"
#include "client/content/documents.h"
#include "client/menus/results/reward_elements.h"
#include "client/menus/reveal/gacha_reward_screen.h"
#include "client/menus/seasons/league_rewards_screen.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/number_text.h"
#include "client/toolkit/text/timer_displays.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"
#include "engine/text/label.h"
#include "master_data/reward_keys.h"
#include "protocol/countdowns.h"
#include "protocol/leagues.h"
#include "protocol/rewards.h"

namespace game {

using dtos::inventory::GachaReward;

void LeaguePrizes::Describe(Fields& fields) {
  fields.Add("container", Container);
  fields.Add("hardCurrencyTemplate", HardCurrencyTemplate);
  fields.Add("keyTemplate", KeyTemplate);
  fields.Add("softCurrencyTemplate", SoftCurrencyTemplate);
}

void LeaguePrizes::Show(const Wealth& wealth, const std::vector<Shared<core::GachaKey>>& keys) const {
  const auto showCurrency = [this](const Ref<SceneObject>& elementTemplate, int32_t amount) {
    if (amount != 0) AddReward<ResultsCurrencyReward>(*elementTemplate, *Container)->SetCurrencyAmount(amount);
  };
  showCurrency(HardCurrencyTemplate, wealth.Gems);
  for (const Shared<core::GachaKey>& key : keys) {
    AddReward<ResultsKeyReward>(*KeyTemplate, *Container)->SetData(key, false);
  }
  showCurrency(SoftCurrencyTemplate, wealth.Gold);
}

// ---- The start

void LeagueStartScreen::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("header", header_);
  fields.Add("timer", timer_);
  fields.Add("prizes", prizes_);
  fields.Add("Close", &LeagueStartScreen::Close);
}

Routine LeagueStartScreen::ShowCurrentLeague() {
  LeagueService& leagues = Services::Get<LeagueService>();
  if (!leagues.IsAssignedToLeague()) {
    Log::Warning("[LEAGUE START] Unable to show league start when player is not assigned to a league yet.");
    co_return Close();
  }
  const LeagueService::Request<League> request = leagues.UpdateCurrentLeague();
  while (!request->IsFinished()) co_await NextFrame();
  SetData(request->GetAsset());
  GetComponent<Animator>()->SetBool("IsReady", true);
}

void LeagueStartScreen::OnDataChanged() {
  const dtos::league::League& league = data_->Message;
  header_->SetVariable("NUM", league.counter());
  timer_->SetEndTime(EndsAt(*data_));
  PlayerDataService& player = Services::Get<PlayerDataService>();
  player.Data().Stored().set_newestseasonshown(league.counter());
  player.SaveLocalPlayerData();

  prizes_.Container->SetActive(!league.rewards().empty());
  if (league.rewards().empty()) return Log::Warning("[SEASON] Season has no rewards.");
  const dtos::league::LeagueReward& first = league.rewards(0);
  const auto config = GetDocument<core::KeysConfig>();
  std::vector<Shared<core::GachaKey>> keys;
  for (const std::string& name : first.keytypes()) {
    core::KeyType type;
    if (!core::KeyType_Parse(name, &type)) {
      Log::Error("[LEAGUE START] League has unknown keytype '{}' in rewards. Hiding key rewards.", name);
    } else if (const auto* key = FindArenaKey(*config, Services::Get<LeagueService>().CurrentArenaId(), type)) {
      keys.emplace_back(config, key);
    }
  }
  prizes_.Show(GetWealth(first), keys);
}

// ---- The end

void LeagueEndScreen::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("header", header_);
  fields.Add("playerRatingDisplay", playerRatingDisplay_);
  fields.Add("playerRankDisplay", playerRankDisplay_);
  fields.Add("prizes", prizes_);
  fields.Add("ShowPrizes", &LeagueEndScreen::ShowPrizes);
  fields.Add("Close", &LeagueEndScreen::Close);
}

void LeagueEndScreen::ReceiveInput(const std::string& inputEvent, const EventData&) {
  if (inputEvent == CONTINUE_INPUT && data_) Close();
}

Routine LeagueEndScreen::Claim() {
  LeagueService& leagues = Services::Get<LeagueService>();
  if (!leagues.HasClaimableLeagues()) {
    Log::Error("[LEAGUE_END] Showing 'League End' screen for league that could not be completed.");
    co_return Close();
  }
  const LeagueService::Request<LeagueResult> claim = leagues.ClaimRewardsForEndedLeague();
  while (!claim->IsFinished()) co_await NextFrame();
  // Nothing is granted if the player has claimed the prizes on another device, and seen this screen there.
  if (!claim->GetAsset()->IsGranted) co_return Close();
  SetData(claim->GetAsset());
}

void LeagueEndScreen::OnDataChanged() {
  const dtos::league::League& league = data_->EndedLeague->Message;
  const std::string& playerId = Services::Get<PlayerDataService>().PlayerID();
  const int32_t rank = TryGetPlayerRank(league, playerId).value_or(0);
  header_->SetVariable("NUM", league.counter());
  ShowNumber(*playerRatingDisplay_, TryGetPlayerScore(league, playerId).value_or(0));
  playerRankDisplay_->SetVariable("NUM", rank);

  std::vector<Shared<core::GachaKey>> keys;
  std::vector<Shared<GachaReward>> contents;
  for (const GachaReward& reward : data_->EarnedKeyContents) {
    contents.push_back(std::make_shared<GachaReward>(reward));
    if (const Shared<core::GachaKey> key = PlayerKeys::GetKey(reward.keyid())) {
      keys.push_back(key);
    } else {
      Log::Warning("[LEAGUE_END] Received league reward with id '{}', but no matching key was found.", reward.keyid());
    }
  }
  prizes_.Show(data_->EarnedWealth, keys);
  dataChannel_->Set(LeagueRewardsScreen::AVAILABLE_REWARDS_PARAMETER, MakeList(std::move(contents)));

  const auto hasRank = [rank](const auto& band) { return band.fromrank() <= rank && rank <= band.torank(); };
  const auto band = std::ranges::find_if(league.rewards(), hasRank);
  const Ref<Animator> animator = GetComponent<Animator>();
  animator->SetBool("IsRanked", rank > 0);
  animator->SetInteger("Prize",
                       band == league.rewards().end() ? 0 : static_cast<int>(band - league.rewards().begin()) + 1);
  animator->SetBool("IsReady", true);
}

void LeagueEndScreen::ShowPrizes() { PlayRewardIntros(*prizes_.Container, REWARD_INTERVAL_DURATION); }

void LeagueEndScreen::Close() {
  Services::Get<LeagueService>().MarkResultSeen();
  if (!data_ || data_->EarnedKeyContents.empty()) return SendEvent(NO_KEYS_EVENT);
  SendEvent(OPEN_KEY_EVENT, {{GachaRewardScreen::GACHA_REWARD_PARAMETER,
                              std::make_shared<const GachaReward>(CreateMerged(data_->EarnedKeyContents))}});
}

}  // namespace game
