/*
 * Enters the unit menu's component classes into the registry that the caller passes in. Nothing
 * else happens here, and no state is kept.
 */
#include "client/menus/unit/class_list.h"

#include "client/menus/unit/ability_display.h"
#include "client/menus/unit/basic_stats.h"
#include "client/menus/unit/covers_screens_below.h"
#include "client/menus/unit/lore_displays.h"
#include "client/menus/unit/next_level_display.h"
#include "client/menus/unit/rank_display.h"
#include "client/menus/unit/turntable_input.h"
#include "client/menus/unit/unit_help.h"
#include "client/menus/unit/unit_inspection_screen.h"
#include "client/menus/unit/upgrade_effects.h"
#include "client/menus/unit/upgrade_unit_display.h"
#include "engine/assets/class_registry.h"

namespace game {

// A new component of this menu needs its header above and a line here. One header can bring
// several classes: lore_displays.h accounts for six of these lines. The list is sorted by class
// name, which makes a missing or doubled entry easy to spot.
void RegisterUnitMenu(ClassRegistry& classes) {
  classes.Register<AbilityDisplay>();
  classes.Register<BasicStatsHouseDisplay>();
  classes.Register<BasicStatsRarityDisplay>();
  classes.Register<CoversScreensBelow>();
  classes.Register<LoreDisplay>();
  classes.Register<LorePageCreator>();
  classes.Register<LoreSummaryDisplay>();
  classes.Register<LoreTextDisplay>();
  classes.Register<LoreTitleDisplay>();
  classes.Register<NextLevelDisplay>();
  classes.Register<RankDisplay>();
  classes.Register<TurntableInput>();
  classes.Register<UnitHelpButton>();
  classes.Register<UnitInspectionScreen>();
  classes.Register<UnitLoreScreen>();
  classes.Register<UpgradeEffects>();
  classes.Register<UpgradeUnitDisplay>();
}

}  // namespace game
