#include "client/menus/arena/class_list.h"

#include "client/menus/arena/arena_display.h"
#include "client/menus/arena/pvp_arena_screen.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterArena(ClassRegistry& classes) {
  classes.Register<ArenaCollectionDisplay>();
  classes.Register<ArenaDisplay>();
  classes.Register<PvpArenaScreen>();
}

}  // namespace game
