#include "client/menus/widgets/class_list.h"

#include "client/menus/widgets/menu_buttons.h"
#include "client/menus/widgets/menu_sounds.h"
#include "client/menus/widgets/platform_widgets.h"
#include "client/menus/widgets/price_display.h"
#include "client/menus/widgets/teaser_box.h"
#include "client/menus/widgets/tip_display.h"
#include "client/menus/widgets/top_menu_bar.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterMenuWidgets(ClassRegistry& classes) {
  classes.Register<ButtonNotification>();
  classes.Register<ButtonNotificationDisplay>();
  classes.Register<HideOnPlatform>();
  classes.Register<MapNodeSounds>();
  classes.Register<OpenKeyInspector>();
  classes.Register<PriceDisplay>();
  classes.Register<TeaserBox>();
  classes.Register<TipDisplay>();
  classes.Register<TopMenuBar>();
}

}  // namespace game
