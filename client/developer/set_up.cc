#include "client/developer/set_up.h"

#include "client/developer/battle/visualizers.h"
#include "client/developer/log/debug_log_filter_control.h"
#include "client/developer/log/debug_log_line.h"
#include "client/developer/log/debug_log_list.h"
#include "client/developer/menu/columns_layout_group.h"
#include "client/developer/menu/debug_menu.h"
#include "client/developer/menu/debug_menu_flow_behaviour.h"
#include "client/developer/readouts/network_debugger.h"
#include "client/developer/readouts/readouts.h"
#include "client/developer/studio/combat_stat_row.h"
#include "client/developer/studio/model_inspector.h"
#include "client/developer/studio/test_unit_move_speed.h"
#include "client/developer/studio/trace_engine_events.h"
#include "client/developer/utilities/debug_audio.h"
#include "client/developer/utilities/stats_overlay.h"
#include "client/flow/registries.h"

namespace game {

void SetUpDeveloperTools(const Registries& registries) {
  ClassRegistry& classes = registries.Classes;
  classes.Register<ColumnsLayoutGroup>("ColumnsLayoutGroup");
  classes.Register<CombatStatRow>("CombatStatRow");
  classes.Register<DebugAudio>("DebugAudio");
  classes.Register<DebugLogFilterControl>("DebugLogFilterControl");
  classes.Register<DebugLogLine>("DebugLogLine");
  classes.Register<DebugLogList>("DebugLogList");
  classes.Register<DebugMenu>("DebugMenu");
  classes.Register<FpsCounter>("FpsCounter");
  classes.Register<GameAIVisualizer>("GameAIVisualizer");
  classes.Register<GameColliderVisualizer>("GameColliderVisualizer");
  classes.Register<GameNavigationGridVisualizer>("GameNavigationGridVisualizer");
  classes.Register<ModelInspector>("ModelInspector");
  classes.Register<NetworkDebugger>("NetworkDebugger");
  classes.Register<PingDisplay>("PingDisplay");
  classes.Register<SimulationDataDisplay>("SimulationDataDisplay");
  classes.Register<StatsOverlay>("StatsOverlay");
  classes.Register<TestUnitMoveSpeed>("TestUnitMoveSpeed");
  classes.Register<TraceEngineEvents>("TraceEngineEvents");
  registries.Flow.Add<DebugMenuFlowBehaviour>();
}

}  // namespace game
