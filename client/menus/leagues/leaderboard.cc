/*
 * Turns a league into tiers of ranks and shows them as a leaderboard. CreateTiersFromLeague splits
 * the members by reward band, LeaderboardTierDisplay shows one tier with its prizes and members,
 * and LeagueLeaderboardScreen feeds the tiers to the list. The screen gets its league from its
 * input or from LeagueService, follows that service's events, and keeps asking it for updates.
 */
#include "client/menus/leagues/leaderboard.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "client/menus/leagues/league_displays.h"
#include "client/menus/leagues/league_rows.h"
#include "client/toolkit/lists/scroll_rect_smooth_position_setter.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/number_text.h"
#include "client/toolkit/text/timer_displays.h"
#include "engine/animation/clip_player.h"
#include "engine/canvas/image.h"
#include "engine/text/label.h"
#include "protocol/countdowns.h"

namespace game {
namespace {

// Stands for a tier without a lower end, so that the rank filter accepts everyone from its start
// rank on.
constexpr int32_t LAST_RANK = std::numeric_limits<int32_t>::max();

LeaderboardTier CreateLeagueTier(const dtos::league::League& league, int32_t index, int32_t startRank,
                                 int32_t endRank) {
  LeaderboardTier tier;
  tier.Number = index + 1;
  tier.FromRank = startRank;
  tier.ToRank = endRank;
  // Both ends belong to the tier: with ranks 4 to 10, members ranked 4 and 10 are included.
  std::ranges::copy_if(league.members(), std::back_inserter(tier.Members),
                       [&](const auto& member) { return startRank <= member.rank() && member.rank() <= endRank; });
  // An index past the last band is allowed and gives a tier with members but no rewards.
  if (index >= league.rewards_size()) return tier;

  const dtos::league::LeagueReward& band = league.rewards(index);
  for (const std::string& name : band.keytypes()) {
    // A name that isn't a known key type is skipped, so the tier can list fewer rewards than the
    // band.
    if (core::KeyType type; core::KeyType_Parse(name, &type)) tier.Rewards.push_back(type);
  }
  tier.Prize = GetWealth(band);
  return tier;
}

void ShowAmount(DynamicLocalize& label, int32_t amount) {
  label.SetVariable("NUM", amount);
  // Hides the label's parent, so whatever stands beside the number there disappears with it when
  // the amount is 0.
  label.Owner().Parent()->SetActive(amount > 0);
}

}  // namespace

std::vector<LeaderboardTier> CreateTiersFromLeague(const dtos::league::League& league) {
  std::vector<LeaderboardTier> tiers;
  int32_t maxRank = 0;
  for (int32_t i = 0; i < league.rewards_size(); ++i) {
    const dtos::league::LeagueReward& band = league.rewards(i);
    // A last band without keys takes in everyone below it. If it spans ranks 11 to 20, a member
    // ranked 35 still lands in it, though the tier reads 11 to 20.
    const bool isEndless = i == league.rewards_size() - 1 && band.keytypes().empty();
    maxRank = isEndless ? LAST_RANK : band.torank();
    tiers.push_back(CreateLeagueTier(league, i, band.fromrank(), maxRank));
    tiers.back().ToRank = band.torank();  // players read it, and LAST_RANK would tell them nothing
  }
  // Members below the last band get a tier of their own. If three bands end at rank 20, it is tier
  // 4 and starts at rank 21. Without bands, maxRank is still 0 and it starts at rank 1.
  if (maxRank < LAST_RANK) {
    LeaderboardTier rest = CreateLeagueTier(league, league.rewards_size(), maxRank + 1, LAST_RANK);
    if (!rest.Members.empty()) tiers.push_back(std::move(rest));
  }
  const bool hasMembers = std::ranges::any_of(tiers, [](const auto& tier) { return !tier.Members.empty(); });
  // Tiers without members are kept as long as another tier has some. If nobody is in any, the
  // result is empty, and the screen then shows noMembers_.
  return hasMembers ? tiers : std::vector<LeaderboardTier>();
}

void LeaderboardTierDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("tierTitle", tierTitle_);
  fields.Add("emblem", emblem_);
  fields.Add("emblems", emblems_);
  fields.Add("keyStyles", keyStyles_);
  fields.Add("keyIcon", keyIcon_);
  fields.Add("keyAmount", keyAmount_);
  fields.Add("hardCurrency", hardCurrency_);
  fields.Add("softCurrency", softCurrency_);
  fields.Add("noRewards", noRewards_);
  fields.Add("champion", champion_);
  fields.Add("freeRanks", freeRanks_);
  fields.Add("tierMembersDisplay", tierMembersDisplay_);
}

void LeaderboardTierDisplay::OnDataChanged() {
  ShowNumber(*tierTitle_, data_.Number);
  // Tiers beyond the last emblem share it: with three emblems, tier 2 uses index 1 and tier 5 uses
  // index 2. There must be at least one emblem.
  emblem_->SetSprite(emblems_.at(std::min(static_cast<size_t>(data_.Number), emblems_.size()) - 1));
  DisplayKeys();
  ShowAmount(*hardCurrency_, data_.Prize.Gems);
  ShowAmount(*softCurrency_, data_.Prize.Gold);
  noRewards_->SetActive(!data_.HasRewards());
  champion_->SetActive(data_.Number == 1 && data_.Members.size() <= 3);
  freeRanks_->Owner().SetActive(data_.Members.empty());
  freeRanks_->SetVariable("FROM", data_.FromRank);
  freeRanks_->SetVariable("TO", data_.ToRank);
  tierMembersDisplay_->SetData(MakeList(data_.Members));
}

/// There is room for one type of key, the least.
void LeaderboardTierDisplay::DisplayKeys() {
  // The least is the one with the lowest enum value, and the amount counts only that type: the
  // values 2, 1, 1 show type 1 with the amount 2. Without rewards there is nothing to dereference,
  // so the amount is 0 and the icon keeps its sprite.
  const auto type = std::ranges::min_element(data_.Rewards);
  const bool hasKeys = type != data_.Rewards.end();
  ShowAmount(*keyAmount_, hasKeys ? static_cast<int32_t>(std::ranges::count(data_.Rewards, *type)) : 0);
  if (hasKeys) keyIcon_->SetSprite(keyStyles_->GetIcon(*type));
}

void LeagueLeaderboardScreen::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("timer", timer_);
  fields.Add("leaderboard", leaderboard_);
  fields.Add("noMembers", noMembers_);
}

void LeagueLeaderboardScreen::ReceiveInput(const std::string&, const EventData& eventData) {
  // An input that names no league falls back to the current one.
  SetData(eventData->Get(LeagueBanner::LEAGUE_PARAMETER, Services::Get<LeagueService>().CurrentLeague()));
}

void LeagueLeaderboardScreen::OnStart() {
  LeagueService& leagues = Services::Get<LeagueService>();
  leagues.CurrentLeagueUpdated.Subscribe<&LeagueLeaderboardScreen::ShowNewTable>(this);
  leagues.CurrentLeagueChanged.Subscribe<&LeagueLeaderboardScreen::ShowNewTable>(this);
  Start(KeepUpToDate());
}

void LeagueLeaderboardScreen::OnDataChanged() {
  if (!data_) return;
  timer_->SetEndTime(EndsAt(*data_));
  const auto tiers = MakeList(CreateTiersFromLeague(data_->Message));
  noMembers_->SetActive(tiers->empty());
  // The same panels stay, so that the player doesn't lose their place in them.
  if (static_cast<int>(tiers->size()) == leaderboard_->NumberOfElements()) {
    Start(leaderboard_->UpdateData(tiers));
  } else {
    leaderboard_->SetData(tiers);
    // The rows have to be in place before one can be found. An update that keeps the number of
    // tiers doesn't come here, so it doesn't scroll the list.
    FindOwnRow();
  }
}

void LeagueLeaderboardScreen::ShowNewTable() {
  const Shared<League>& current = Services::Get<LeagueService>().CurrentLeague();
  // A league with another id, such as one passed in by the input, stays on display when the
  // current one is updated.
  if (!data_ || data_->Message.id() == current->Message.id()) SetData(current);
}

void LeagueLeaderboardScreen::FindOwnRow() {
  constexpr int ROWS_BELOW = 4;
  for (const auto& row : GetComponentsInChildren<LeaderboardEntryDisplay>()) {
    if (!row->Highlighted()) continue;
    const auto list = row->GetComponentInParents<ScrollRectSmoothPositionSetter>();
    const int place = static_cast<int>(row->Owner().SiblingIndex());
    // Aims four rows past the player's own, but not past the end: in a list of 30, place 10 leads
    // to item 14 and place 28 to item 29.
    list->SetPositionToItem(std::min(place + ROWS_BELOW, list->NumberOfItems() - 1), true);
    row->GetComponent<ClipPlayer>()->PlayDefault();
  }
}

Routine LeagueLeaderboardScreen::KeepUpToDate() {
  while (true) {
    Services::Get<LeagueService>().UpdateCurrentLeague();
    // Waits one second longer than the cache lasts, so that the next request doesn't come while
    // the cached league still counts as fresh.
    co_await Seconds(LeagueService::LEAGUE_CACHE_DURATION.count() + 1);
  }
}

}  // namespace game
