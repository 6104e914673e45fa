#include "client/menus/seasons/class_list.h"

#include "client/menus/seasons/league_rewards_screen.h"
#include "client/menus/seasons/season_news.h"
#include "client/menus/seasons/season_screens.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterSeasons(ClassRegistry& classes) {
  classes.Register<LeagueEndScreen>("LeagueEndScreen");
  classes.Register<LeagueEndScreenFlowTrigger>("LeagueEndScreenFlowTrigger");
  classes.Register<LeagueRewardDisplay>("LeagueRewardDisplay");
  classes.Register<LeagueRewardListDisplay>("LeagueRewardListDisplay");
  classes.Register<LeagueRewardsScreen>("LeagueRewardsScreen");
  classes.Register<LeagueStartScreen>("LeagueStartScreen");
  classes.Register<LeagueStartScreenFlowTrigger>("LeagueStartScreenFlowTrigger");
  classes.Register<RegisterToLeague>("RegisterToLeague");
}

}  // namespace game
