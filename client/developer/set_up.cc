#include "client/developer/set_up.h"

#include "client/developer/log/debug_log_filter_control.h"
#include "client/developer/log/debug_log_line.h"
#include "client/developer/log/debug_log_list.h"
#include "client/developer/menu/columns_layout_group.h"
#include "client/developer/menu/debug_menu.h"
#include "client/developer/menu/debug_menu_flow_behaviour.h"
#include "client/developer/utilities/debug_audio.h"
#include "client/developer/utilities/stats_overlay.h"
#include "client/flow/registries.h"

namespace game {

void SetUpDeveloperTools(const Registries& registries) {
  ClassRegistry& classes = registries.Classes;
  classes.Register<ColumnsLayoutGroup>("ColumnsLayoutGroup");
  classes.Register<DebugAudio>("DebugAudio");
  classes.Register<DebugLogFilterControl>("DebugLogFilterControl");
  classes.Register<DebugLogLine>("DebugLogLine");
  classes.Register<DebugLogList>("DebugLogList");
  classes.Register<DebugMenu>("DebugMenu");
  classes.Register<StatsOverlay>("StatsOverlay");
  registries.Flow.Add<DebugMenuFlowBehaviour>();
}

}  // namespace game
