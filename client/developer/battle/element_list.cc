#include "client/developer/battle/element_list.h"

#include "client/developer/battle/switches.h"
#include "client/developer/menu/debug_element_list.h"
#include "client/developer/readouts/debug_overlay.h"

namespace game {

void AddBattleElements(DebugElementList& elements) {
  constexpr int PRIORITY = 2;
  elements.Add<DebugOverlay>("DebugScreenGameAIVisualizer", "AI debug: ", "menus/testers/readouts/thoughts.yaml",
                             PRIORITY);
  elements.Add<DebugScreenGameBenchmark>("DebugScreenGameBenchmark");
  elements.Add<DebugOverlay>("DebugScreenGameColliderVisualizer", "Colliders ", "menus/testers/readouts/colliders.yaml",
                             PRIORITY);
  elements.Add<DebugScreenGameFreeFlightCamera>("DebugScreenGameFreeFlightCamera");
  elements.Add<DebugOverlay>("DebugScreenGameNavigationGridVisualizer",
                             "Navigation debug: ", "menus/testers/readouts/navigation.yaml", PRIORITY);
  elements.Add<DebugScreenGameNoDeploymentTime>("DebugScreenGameNoDeploymentTime");
}

}  // namespace game
