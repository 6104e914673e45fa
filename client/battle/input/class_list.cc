/*
 * Enters the scene components for battlefield input in the class registry. The aim, camera and
 * inspect modules aren't among them: they are no scene components, and their constructors need a
 * game or a camera.
 */
#include "client/battle/input/class_list.h"

#include "client/battle/input/aim_help_ui.h"
#include "client/battle/input/button_input_module.h"
#include "client/battle/input/inspect_input_visualizer.h"
#include "client/battle/input/position_validators.h"
#include "client/battle/input/world_input_module.h"
#include "client/battle/input/world_marker.h"
#include "engine/assets/class_registry.h"

namespace game {

// A class must be registered once here before the registry can know it.
void RegisterWorldInput(ClassRegistry& classes) {
  classes.Register<AimHelpUI>();
  classes.Register<InspectInputVisualizer>();
  classes.Register<PositionAimValidator>();
  classes.Register<PositionDeployValidator>();
  classes.Register<WorldInputButton>();
  classes.Register<WorldInputModule>();
  classes.Register<WorldMarker>();
  classes.Register<ZozizEntityMarker>();
}

}  // namespace game
