/*
 * Enters two classes of the battle view in the registry, each under its own class name.
 */
#include "client/battle/battle_classes.h"

#include "client/battle/view/screen_model_display.h"
#include "client/battle/view/spawn_on_destruction.h"

namespace game {

void RegisterBattleClasses(ClassRegistry& classes) {
  classes.Register<ScreenModelDisplay>("ScreenModelDisplay");
  classes.Register<SpawnOnDestruction>("SpawnOnDestruction");
}

}  // namespace game
