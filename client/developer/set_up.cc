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
#include "client/developer/unused/class_list.h"
#include "client/developer/utilities/debug_audio.h"
#include "client/developer/utilities/stats_overlay.h"
#include "client/flow/registries.h"

namespace game {

void SetUpDeveloperTools(const Registries& registries) {
  ClassRegistry& classes = registries.Classes;
  classes.Register<ColumnsLayoutGroup>();
  classes.Register<CombatStatRow>();
  classes.Register<DebugAudio>();
  classes.Register<DebugLogFilterControl>();
  classes.Register<DebugLogLine>();
  classes.Register<DebugLogList>();
  classes.Register<DebugMenu>();
  classes.Register<FpsCounter>();
  classes.Register<GameAIVisualizer>();
  classes.Register<GameColliderVisualizer>();
  classes.Register<GameNavigationGridVisualizer>();
  classes.Register<ModelInspector>();
  classes.Register<NetworkDebugger>();
  classes.Register<PingDisplay>();
  classes.Register<SimulationDataDisplay>();
  classes.Register<StatsOverlay>();
  classes.Register<TestUnitMoveSpeed>();
  RegisterUnusedDeveloperTools(classes);
  registries.Flow.Add<DebugMenuFlowBehaviour>();
}

}  // namespace game
