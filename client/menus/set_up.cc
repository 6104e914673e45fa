#include "client/menus/set_up.h"

#include "client/flow/registries.h"
#include "client/menus/main_menu/main_menu_model_display.h"

namespace game {

void SetUpMenus(const Registries& registries) {
  registries.Classes.Register<MainMenuModelDisplay>("MainMenuModelDisplay");
}

}  // namespace game
