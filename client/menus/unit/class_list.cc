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

void RegisterUnitMenu(ClassRegistry& classes) {
  classes.Register<AbilityDisplay>("AbilityDisplay");
  classes.Register<BasicStatsHouseDisplay>("BasicStatsHouseDisplay");
  classes.Register<BasicStatsRarityDisplay>("BasicStatsRarityDisplay");
  classes.Register<CoversScreensBelow>("CoversScreensBelow");
  classes.Register<LoreDisplay>("LoreDisplay");
  classes.Register<LorePageCreator>("LorePageCreator");
  classes.Register<LoreSummaryDisplay>("LoreSummaryDisplay");
  classes.Register<LoreTextDisplay>("LoreTextDisplay");
  classes.Register<LoreTitleDisplay>("LoreTitleDisplay");
  classes.Register<NextLevelDisplay>("NextLevelDisplay");
  classes.Register<RankDisplay>("RankDisplay");
  classes.Register<TurntableInput>("TurntableInput");
  classes.Register<UnitHelpButton>("UnitHelpButton");
  classes.Register<UnitInspectionScreen>("UnitInspectionScreen");
  classes.Register<UnitLoreScreen>("UnitLoreScreen");
  classes.Register<UpgradeEffects>("UpgradeEffects");
  classes.Register<UpgradeUnitDisplay>("UpgradeUnitDisplay");
}

}  // namespace game
