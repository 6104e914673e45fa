#include "client/menus/keys/class_list.h"

#include "client/menus/keys/key_reveal_effects.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterKeys(ClassRegistry& classes) {
  classes.Register<GachaStartController>("GachaStartController");
  classes.Register<SpawnEffectController>("SpawnEffectController");
}

}  // namespace game
