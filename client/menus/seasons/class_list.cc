#include "client/menus/seasons/class_list.h"

#include "client/menus/seasons/league_rewards_screen.h"
#include "client/menus/seasons/season_news.h"
#include "client/menus/seasons/season_screens.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterSeasons(ClassRegistry& classes) {
  classes.Register<LeagueEndScreen>();
  classes.Register<LeagueEndScreenFlowTrigger>();
  classes.Register<LeagueRewardDisplay>();
  classes.Register<LeagueRewardListDisplay>();
  classes.Register<LeagueRewardsScreen>();
  classes.Register<LeagueStartScreen>();
  classes.Register<LeagueStartScreenFlowTrigger>();
  classes.Register<RegisterToLeague>();
}

}  // namespace game
