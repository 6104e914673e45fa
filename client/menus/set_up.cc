#include "client/menus/set_up.h"

#include "client/flow/registries.h"

namespace game {

void SetUpMenus([[maybe_unused]] const Registries& registries) {}

}  // namespace game
