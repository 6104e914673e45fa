#include "client/menus/leagues/class_list.h"

#include "client/menus/leagues/league_rows.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterLeagues(ClassRegistry& classes) {
  classes.Register<LeaderboardEntryDisplay>("LeaderboardEntryDisplay");
  classes.Register<LeagueMemberCollectionDisplay>("LeagueMemberCollectionDisplay");
}

}  // namespace game
