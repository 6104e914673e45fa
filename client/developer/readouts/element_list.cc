/*
 * Registers the readouts of the testers' menu. Most are plain overlays that differ only in name
 * and template, while the network entry has a class of its own.
 */
#include "client/developer/readouts/element_list.h"

#include "client/developer/menu/debug_element_list.h"
#include "client/developer/readouts/debug_overlay.h"
#include "client/developer/readouts/network_debugger.h"

namespace game {

void AddReadouts(DebugElementList& elements) {
  // The name ends in a space because the state is appended directly: "Show Fps On". The first
  // argument is the sort key, so changing it can move the button.
  elements.Add<DebugOverlay>("DebugScreenUtilsFps", "Show Fps ", "menus/testers/readouts/fps.yaml");
  elements.Add<DebugScreenUtilsNetwork>("DebugScreenUtilsNetwork");
  elements.Add<DebugOverlay>("DebugScreenUtilsPing", "Show Ping ", "menus/testers/readouts/ping.yaml");
  elements.Add<DebugOverlay>("DebugScreenUtilsSimulationData",
                             "Show simulation data : ", "menus/testers/readouts/simulation.yaml");
  elements.Add<DebugOverlay>("DebugScreenUtilsVersion", "Version ", "menus/testers/readouts/version.yaml");
}

}  // namespace game
