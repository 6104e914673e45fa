#include "client/app/client_setup.h"

#include "client/battle/set_up.h"
#include "client/connection/set_up.h"
#include "client/content/set_up.h"
#include "client/developer/set_up.h"
#include "client/flow/registries.h"
#include "client/flow/set_up.h"
#include "client/menus/set_up.h"
#include "client/platform/set_up.h"
#include "client/player/set_up.h"
#include "client/toolkit/set_up.h"
#include "client/units/class_list.h"
#include "engine/app/app.h"

namespace game {

FlowBehaviours SetUpClient(AppOptions& options, const std::function<void(const Registries&)>& addMore) {
  SetUpContent(options);
  SetUpPlatform(options);
  SetUpConnection(options);

  FlowBehaviours behaviours;
  const Registries registries = {options.Classes, options.Factories, behaviours};
  SetUpFlow(registries);
  SetUpToolkit(registries);
  SetUpPlayer(registries);
  RegisterUnitDisplays(registries.Classes);
  SetUpBattle(registries);
  SetUpMenus(registries);
  SetUpDeveloperTools(registries);
  if (addMore) addMore(registries);
  options.Factories.Add<FlowBehaviourFactory>([behaviours] { return MakeOwned<FlowBehaviourFactory>(behaviours); });
  return behaviours;
}

}  // namespace game
