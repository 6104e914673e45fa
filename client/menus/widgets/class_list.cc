#include "client/menus/widgets/class_list.h"

#include "client/menus/widgets/link_is_active.h"
#include "client/menus/widgets/menu_buttons.h"
#include "client/menus/widgets/menu_sounds.h"
#include "client/menus/widgets/open_url.h"
#include "client/menus/widgets/platform_widgets.h"
#include "client/menus/widgets/price_display.h"
#include "client/menus/widgets/teaser_box.h"
#include "client/menus/widgets/tip_display.h"
#include "client/menus/widgets/top_menu_bar.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterMenuWidgets(ClassRegistry& classes) {
  classes.Register<ButtonNotification>("ButtonNotification");
  classes.Register<ButtonNotificationDisplay>("ButtonNotificationDisplay");
  classes.Register<ButtonOpenPopup>("ButtonOpenPopup");
  classes.Register<HideOnPlatform>("HideOnPlatform");
  classes.Register<LinkIsActive>("LinkIsActive");
  classes.Register<MapNodeSounds>("MapNodeSounds");
  classes.Register<OpenKeyInspector>("OpenKeyInspector");
  classes.Register<OpenUrl>("OpenUrl");
  classes.Register<PriceDisplay>("PriceDisplay");
  classes.Register<SetSameDeviceFamilyLocalizeVars>("SetSameDeviceFamilyLocalizeVars");
  classes.Register<TeaserBox>("TeaserBox");
  classes.Register<TeaserBoxBanner>("TeaserBoxBanner");
  classes.Register<TipDisplay>("TipDisplay");
  classes.Register<TopMenuBar>("TopMenuBar");
}

}  // namespace game
