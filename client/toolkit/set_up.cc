/*
 * Passes the class registry to the registration function of each included class list, and
 * registers two more classes directly. A class added to one of those lists needs no change here,
 * while a new list needs both its include and its call. The settings screen's classes have a
 * registration function of their own, which isn't called here.
 */
#include "client/toolkit/set_up.h"

#include "client/flow/registries.h"
#include "client/toolkit/buttons/class_list.h"
#include "client/toolkit/displays/class_list.h"
#include "client/toolkit/effects/class_list.h"
#include "client/toolkit/layout/class_list.h"
#include "client/toolkit/lists/class_list.h"
#include "client/toolkit/popups/class_list.h"
#include "client/toolkit/profabs/class_list.h"
#include "client/toolkit/resources/asset_preloader.h"
#include "client/toolkit/resources/resource_image_display.h"
#include "client/toolkit/text/class_list.h"
#include "client/toolkit/tooltips/class_list.h"
#include "client/toolkit/unused/class_list.h"

namespace game {

void SetUpToolkit([[maybe_unused]] const Registries& registries) {
  RegisterToolkitEffectClasses(registries.Classes);
  RegisterLayoutClasses(registries.Classes);
  RegisterListClasses(registries.Classes);
  RegisterDisplayClasses(registries.Classes);
  RegisterTextWidgets(registries.Classes);
  RegisterProfabClasses(registries.Classes);
  RegisterPopupClasses(registries.Classes);
  RegisterTooltipClasses(registries.Classes);
  RegisterButtonClasses(registries.Classes);
  RegisterUnusedWidgets(registries.Classes);
  // These two are registered without a name argument, unlike the settings screen's classes, which
  // pass theirs as a string.
  registries.Classes.Register<AssetPreloader>();
  registries.Classes.Register<ResourceImageDisplay>();
}

}  // namespace game
