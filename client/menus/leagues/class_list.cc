/*
 * Adds the component classes of the league menus to the registry that the caller passes in. Their
 * definitions come from the three league headers included above, and the calls are kept in
 * alphabetical order.
 */
#include "client/menus/leagues/class_list.h"

#include "client/menus/leagues/leaderboard.h"
#include "client/menus/leagues/league_displays.h"
#include "client/menus/leagues/league_rows.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterLeagues(ClassRegistry& classes) {
  classes.Register<CurrentLeagueDisplay>();
  classes.Register<LeaderboardDisplay>();
  classes.Register<LeaderboardEntryDisplay>();
  classes.Register<LeaderboardTierDisplay>();
  classes.Register<LeagueBanner>();
  classes.Register<LeagueLeaderboardScreen>();
  classes.Register<LeagueMemberCollectionDisplay>();
  classes.Register<LeagueTimer>();
  classes.Register<LeagueTitleDisplay>();
}

}  // namespace game
