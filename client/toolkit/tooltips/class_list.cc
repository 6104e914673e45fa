#include "client/toolkit/tooltips/class_list.h"

#include "client/toolkit/tooltips/tooltip.h"
#include "client/toolkit/tooltips/tooltip_components.h"
#include "client/toolkit/tooltips/tooltip_content.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterTooltipClasses(ClassRegistry& classes) {
  classes.Register<Tooltip>("Tooltip");
  classes.Register<TooltipComponentEntity>("TooltipComponentEntity");
  classes.Register<TooltipComponentImage>("TooltipComponentImage");
  classes.Register<TooltipComponentPower>("TooltipComponentPower");
  classes.Register<TooltipComponentText>("TooltipComponentText");
  classes.Register<TooltipContent>("TooltipContent");
}

}  // namespace game
