/*
 * Adds the tooltip classes to the registry it is given, with one call for each class, so a further
 * class needs a call of its own here.
 */
#include "client/toolkit/tooltips/class_list.h"

#include "client/toolkit/tooltips/tooltip.h"
#include "client/toolkit/tooltips/tooltip_components.h"
#include "client/toolkit/tooltips/tooltip_content.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterTooltipClasses(ClassRegistry& classes) {
  classes.Register<Tooltip>();
  classes.Register<TooltipComponentEntity>();
  classes.Register<TooltipComponentImage>();
  classes.Register<TooltipComponentPower>();
  classes.Register<TooltipComponentText>();
  classes.Register<TooltipContent>();
}

}  // namespace game
