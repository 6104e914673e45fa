// Joining a league, reading its table, and claiming its reward.
#include "protocol/leagues.h"

#include <algorithm>
#include <stdexcept>
#include <vector>

#include "master_data/reward_keys.h"
#include "server/game_server.h"
#include "server/inventory.h"
#include "server/loot.h"
#include "server/standings.h"

namespace game::server {
namespace {

Standings GetStandings(Request& request) { return {request.Db(), request.Server().Data(), request.Server().Now()}; }

void AnswerStanding(Request& request) {
  request.Answer(msgtypes::LeaguePlayerData, GetStandings(request).GetPlayerData(request.Player()));
}

void AssignLeague(Request& request, const dtos::league::AssignLeague&) {
  GetStandings(request).JoinLeague(request.Player());
  AnswerStanding(request);
}

dtos::league::League GetOwnLeague(Request& request, const std::string& leagueId) {
  const auto league = GetStandings(request).GetLeague(leagueId, request.From().PlayerId);
  Require(league.has_value(), "The player isn't in that league");
  return *league;
}

void QueryLeague(Request& request, const dtos::league::QueryLeague& query) {
  dtos::league::Leagues leagues;
  *leagues.add_list() = GetOwnLeague(request, query.leagueid());
  request.Answer(msgtypes::Leagues, leagues);
}

/// An empty reward if no band has the rank, as for a player who has none.
dtos::league::LeagueReward GetBand(const dtos::league::League& league, int32_t rank) {
  const auto band = std::ranges::find_if(
      league.rewards(), [&](const auto& each) { return each.fromrank() <= rank && rank <= each.torank(); });
  return band != league.rewards().end() ? *band : dtos::league::LeagueReward();
}

void ClaimLeagueReward(Request& request, const dtos::league::ClaimLeagueReward& claim) {
  Account& account = request.Player();
  GameServer& server = request.Server();
  const dtos::league::League league = GetOwnLeague(request, claim.leagueid());
  if (!GetStandings(request).Claim(league.id(), account.id())) return AnswerStanding(request);

  dtos::league::LeagueRewardClaimValidated granted;
  granted.set_leagueid(league.id());
  granted.set_playerrank(TryGetPlayerRank(league, account.id()).value_or(0));
  const dtos::league::LeagueReward band = GetBand(league, granted.playerrank());
  SetWealth(&granted, GetWealth(band));
  AddCurrency(account, GetWealth(band));

  // The keys are those of the league's arena, or a prize would get better by being left there.
  Account atThatTime = account;
  atThatTime.set_arena(GetStandings(request).GetArenaId(league.id()));
  const int32_t arenaId = GetArena(atThatTime, server.Data().campaigns).id();
  // The client waits for one key of each type that is named, so a type that the arena lacks is left out.
  std::vector<dtos::inventory::GachaReward> keys;
  for (const std::string& name : band.keytypes()) {
    core::KeyType type;
    const auto* key = core::KeyType_Parse(name, &type) ? FindArenaKey(server.Data().keys, arenaId, type) : nullptr;
    if (!key) continue;
    granted.add_rewardkeytypeids(name);
    keys.push_back(Loot(server.Battles(), server.Dice(), account).OpenKey(*key, dtos::inventory::SeasonReward));
  }

  AnswerWalletAndUnits(request);
  request.Answer(msgtypes::LeagueRewardClaimValidated, granted);
  for (const dtos::inventory::GachaReward& key : keys) request.Answer(msgtypes::GachaReward, key);
  // Without a new league, the client would keep the ended one and claim it again.
  AssignLeague(request, {});
}

}  // namespace

void AddLeagues(Features& features, GameServer& server) {
  const core::LeagueSettings& settings = server.Data().economy.leagues();
  if (settings.seasonhours() < 1 || settings.maxmembers() < 1) {
    throw std::runtime_error("[GameServer] economy: leagues needs seasonHours and maxMembers");
  }
  Standings::CreateTables(server.Db());
  features.BeforeLogin.push_back([](Request& request) {
    request.Player().set_arena(GetArena(request.Player(), request.Server().Data().campaigns).id());
  });
  features.OnLogin.push_back(AnswerStanding);
  features.Handle(msgtypes::LeagueAssign, AssignLeague);
  features.Handle(msgtypes::LeagueQuery, QueryLeague);
  features.Handle(msgtypes::LeagueClaimReward, ClaimLeagueReward);
}

}  // namespace game::server
