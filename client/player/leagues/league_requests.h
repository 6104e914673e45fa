// The requests that `LeagueService` starts. Others see them as `LoadRequest`s.
#pragma once

#include <string>

#include "client/connection/server_request.h"
#include "client/player/leagues/league_service.h"

namespace game {

/// It is an `Object` so that its routine can end with it.
template <class T>
class LeagueRequest : public LoadRequest<Shared<T>>, public Object {
 public:
  LeagueRequest(LeagueService& service, MainConnection& connection)
      : LoadRequest<Shared<T>>("league"), leagueService_(&service), connection_(&connection) {}

 protected:
  Ref<LeagueService> leagueService_;
  Ref<MainConnection> connection_;
};

/// Asks for a league's table. The service completes it when that arrives.
class UpdateLeagueRequest final : public LeagueRequest<League> {
 public:
  using LeagueRequest::LeagueRequest;

  /// Asks for this league, unless it has done so already. Those who wait for an earlier one then get this one.
  void SetLeagueId(const std::string& leagueId);
  void CompleteRequest(Shared<League> league) { SetResult(std::move(league)); }

 private:
  void DoLoad() override {}

  std::string leagueId_;
};

/// Asks for a place in a league, and finishes when the service has that league's table.
class AssignLeagueRequest final : public LeagueRequest<League> {
 public:
  using LeagueRequest::LeagueRequest;

 private:
  void DoLoad() override { Run(Assign()); }
  Routine Assign();
};

/// Fetches an ended league's table and claims its reward. It finishes when the service has the table of the player's
/// next league.
class ClaimRewardsRequest final : public LeagueRequest<LeagueResult> {
 public:
  ClaimRewardsRequest(LeagueService& service, MainConnection& connection, PlayerDataService& player,
                      std::string leagueId)
      : LeagueRequest(service, connection), player_(&player), leagueId_(std::move(leagueId)) {}

 private:
  void DoLoad() override { Run(Claim()); }
  Routine Claim();

  Ref<PlayerDataService> player_;
  std::string leagueId_;
};

}  // namespace game
