#include "client/menus/versus/class_list.h"

#include "client/flow/registries.h"
#include "client/menus/versus/match_start_steps.h"
#include "client/menus/versus/news.h"
#include "client/menus/versus/player_labels.h"
#include "client/menus/versus/pvp_button.h"
#include "client/menus/versus/pvp_connection_flow_behavior.h"
#include "client/menus/versus/waiting_screen.h"

namespace game {

void RegisterVersus(const Registries& registries) {
  ClassRegistry& classes = registries.Classes;
  classes.Register<EventNews>();
  classes.Register<PlayerRankDisplay>();
  classes.Register<PvpButton>();
  classes.Register<PvpPlayerInfo>();
  classes.Register<StoreNews>();
  classes.Register<UserNameDisplay>();
  classes.Register<UserRatingDisplay>();
  classes.Register<WaitingForPlayersPopup>();
  classes.Register<ZozizPlayerCollectionDisplay>();
  classes.Register<ZozizPlayerDisplay>();
  registries.Flow.Add<PvPConnectionFlowBehavior>();
  registries.Flow.Add<PvPMatchSyncFlowBehavior>();
  registries.Flow.Add<PvPWaitingForPlayersBehavior>();
}

}  // namespace game
