#include "client/battle/input/class_list.h"

#include "client/battle/input/aim_help_ui.h"
#include "client/battle/input/button_input_module.h"
#include "client/battle/input/inspect_input_visualizer.h"
#include "client/battle/input/position_validators.h"
#include "client/battle/input/world_input_module.h"
#include "client/battle/input/world_marker.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterWorldInput(ClassRegistry& classes) {
  classes.Register<AimHelpUI>("AimHelpUI");
  classes.Register<InspectInputVisualizer>("InspectInputVisualizer");
  classes.Register<PositionAimValidator>("PositionAimValidator");
  classes.Register<PositionDeployValidator>("PositionDeployValidator");
  classes.Register<WorldInputButton>("WorldInputButton");
  classes.Register<WorldInputModule>("WorldInputModule");
  classes.Register<WorldMarker>("WorldMarker");
  classes.Register<ZozizEntityMarker>("ZozizEntityMarker");
}

}  // namespace game
