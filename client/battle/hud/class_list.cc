#include "client/battle/hud/class_list.h"

#include "client/battle/hud/activating_display.h"
#include "client/battle/hud/selection_blockers.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterHudClasses(ClassRegistry& classes) {
  classes.Register<ActivatingDisplay>("ActivatingDisplay");
  classes.Register<DeselectBlocker>("DeselectBlocker");
  classes.Register<SelectBlocker>("SelectBlocker");
}

}  // namespace game
