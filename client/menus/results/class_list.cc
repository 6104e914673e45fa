#include "client/menus/results/class_list.h"

#include "client/connection/network_manager_service.h"
#include "client/flow/registries.h"
#include "client/menus/results/results_base_screen.h"
#include "client/menus/results/results_victory_screen.h"
#include "client/menus/results/reward_elements.h"
#include "client/menus/results/unconfirmed_win.h"
#include "client/menus/results/validate_flow_behaviour.h"

namespace game {

void RegisterResults(const Registries& registries) {
  ClassRegistry& classes = registries.Classes;
  classes.Register<CampaignCompletedDisplay>();
  classes.Register<ResultsCurrencyReward>();
  classes.Register<ResultsDefeatScreen>();
  classes.Register<ResultsKeyReward>();
  classes.Register<ResultsPvpReward>();
  classes.Register<ResultsUnitUnlockReward>();
  classes.Register<ResultsVictoryScreen>();
  classes.Register<ValidationErrorPopup>();
  registries.Factories.Add<UnconfirmedWin>(
      [] { return MakeOwned<UnconfirmedWin>(Services::Get<NetworkManagerService>()); });
  registries.Flow.Add<ValidateFlowBehaviour>();
}

}  // namespace game
