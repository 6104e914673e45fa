#include "client/developer/set_up.h"

#include "client/developer/menu/columns_layout_group.h"
#include "client/developer/menu/debug_menu.h"
#include "client/developer/menu/debug_menu_flow_behaviour.h"
#include "client/flow/registries.h"

namespace game {

void SetUpDeveloperTools(const Registries& registries) {
  ClassRegistry& classes = registries.Classes;
  classes.Register<ColumnsLayoutGroup>("ColumnsLayoutGroup");
  classes.Register<DebugMenu>("DebugMenu");
  registries.Flow.Add<DebugMenuFlowBehaviour>();
}

}  // namespace game
