#include "client/menus/leagues/class_list.h"

#include "client/menus/leagues/leaderboard.h"
#include "client/menus/leagues/league_displays.h"
#include "client/menus/leagues/league_rows.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterLeagues(ClassRegistry& classes) {
  classes.Register<CurrentLeagueDisplay>("CurrentLeagueDisplay");
  classes.Register<LeaderboardDisplay>("LeaderboardDisplay");
  classes.Register<LeaderboardEntryDisplay>("LeaderboardEntryDisplay");
  classes.Register<LeaderboardTierDisplay>("LeaderboardTierDisplay");
  classes.Register<LeagueBanner>("LeagueBanner");
  classes.Register<LeagueLeaderboardScreen>("LeagueLeaderboardScreen");
  classes.Register<LeagueMemberCollectionDisplay>("LeagueMemberCollectionDisplay");
  classes.Register<LeagueTimer>("LeagueTimer");
  classes.Register<LeagueTitleDisplay>("LeagueTitleDisplay");
}

}  // namespace game
