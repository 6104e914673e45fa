#include "client/menus/seasons/season_news.h"

#include "base/log.h"
#include "client/player/data/player_data_service.h"
#include "client/player/leagues/league_service.h"

namespace game {

bool LeagueEndScreenFlowTrigger::IsValid() const {
  if (!PopupTrigger::IsValid()) return false;
  LeagueService& leagues = Services::Get<LeagueService>();
  // A notification that the player opened may have led away from the result.
  leagues.OfferUnseenResult();
  return leagues.HasClaimableLeagues();
}

bool LeagueStartScreenFlowTrigger::IsValid() const {
  const LeagueService& leagues = Services::Get<LeagueService>();
  return PopupTrigger::IsValid() && leagues.HasTableOfCurrentLeague() && !leagues.HasCurrentLeagueEnded() &&
         leagues.CurrentLeague()->Message.counter() >
             Services::Get<PlayerDataService>().Data().Stored().newestseasonshown();
}

Routine RegisterToLeague::Register() {
  const bool mayPlay = Services::Get<PlayerDataService>().IsPvpUnlocked();
  if (const auto request = mayPlay ? Services::Get<LeagueService>().RegisterToLeague() : nullptr) {
    Log::Info("Player was not part of a League, registering...");
    while (!request->IsFinished()) co_await NextFrame();
    Log::Info("... League registration completed!");
  }
  SetEnabled(false);
}

}  // namespace game
