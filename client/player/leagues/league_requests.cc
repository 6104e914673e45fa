#include "client/player/leagues/league_requests.h"

#include <algorithm>
#include <iterator>
#include <memory>
#include <utility>

#include "base/log.h"
#include "client/player/data/player_data_service.h"

namespace game {
namespace {

dtos::league::QueryLeague MakeQuery(const std::string& leagueId) {
  dtos::league::QueryLeague query;
  query.set_leagueid(leagueId);
  return query;
}

}  // namespace

void UpdateLeagueRequest::SetLeagueId(const std::string& leagueId) {
  if (std::exchange(leagueId_, leagueId) == leagueId) return;
  connection_->SendMsg(msgtypes::LeagueQuery, MakeQuery(leagueId));
}

Routine AssignLeagueRequest::Assign() {
  ServerRequest assign(*connection_);
  assign.Ask(msgtypes::LeagueAssign, dtos::league::AssignLeague());
  while (assign.IsUnanswered()) co_await NextFrame();
  if (!leagueService_->IsAssignedToLeague()) {
    SetState(StateEnum::Unloaded);  // the player can ask again
    co_return Log::Error("[AssignLeagueRequest] AssignLeague message finished, but player is not part of a leauge.");
  }
  while (!leagueService_->HasTableOfCurrentLeague()) co_await NextFrame();
  SetResult(leagueService_->CurrentLeague());
}

Routine ClaimRewardsRequest::Claim() {
  const auto result = std::make_shared<LeagueResult>();
  ServerRequest query(*connection_);
  query.Ask(msgtypes::LeagueQuery, MakeQuery(leagueId_), {msgtypes::Leagues});
  while (query.IsUnanswered()) co_await NextFrame();
  League ended{{}, Time().UtcNow()};
  const auto* leagues = query.Answer<dtos::league::Leagues>();
  if (leagues && !leagues->list().empty()) ended.Message = leagues->list(0);
  ended.Message.set_id(leagueId_);
  result->EndedLeague = std::make_shared<League>(std::move(ended));

  dtos::league::ClaimLeagueReward wish;
  wish.set_leagueid(leagueId_);
  ServerRequest claim(*connection_);
  claim.Ask(msgtypes::LeagueClaimReward, std::move(wish),
            {msgtypes::LeagueRewardClaimValidated, msgtypes::GachaReward});
  while (claim.IsUnanswered()) co_await NextFrame();
  client::LocalPlayerData& stored = player_->Data().Stored();
  if (const auto* granted = claim.Answer<dtos::league::LeagueRewardClaimValidated>()) {
    *stored.mutable_unseenprize() = *granted;
    stored.mutable_unseenprize()->set_leagueid(leagueId_);
    player_->SaveLocalPlayerData();
    for (const auto* key : claim.Answers<dtos::inventory::GachaReward>()) result->EarnedKeyContents.push_back(*key);
  } else if (stored.unseenprize().leagueid() == leagueId_) {  // the game ended before the player saw it
    std::ranges::copy_if(stored.unseenrewards(), std::back_inserter(result->EarnedKeyContents),
                         [](const auto& key) { return key.source() == dtos::inventory::SeasonReward; });
  }
  if (stored.unseenprize().leagueid() == leagueId_) {
    result->IsGranted = true;
    result->EarnedWealth = GetWealth(stored.unseenprize());
  }

  // The player is shown the next league after this one.
  while (leagueService_->IsAssignedToLeague() && !leagueService_->HasTableOfCurrentLeague()) co_await NextFrame();
  SetResult(result);
}

}  // namespace game
