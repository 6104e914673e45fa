#include "client/menus/army/class_list.h"

#include "client/menus/army/army_displays.h"
#include "client/menus/army/army_slots.h"
#include "client/menus/army/customize_army_screen.h"
#include "client/menus/army/lifted_card.h"
#include "client/menus/army/unit_indicators.h"
#include "client/menus/army/unit_library.h"
#include "client/menus/army/unit_sorters.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterArmyMenu(ClassRegistry& classes) {
  classes.Register<ArmyCompleteEvents>();
  classes.Register<ArmyScreenPoolableUnitDisplay>();
  classes.Register<ArmySlotCollectionDisplay>();
  classes.Register<ArmySlotDisplay>();
  classes.Register<ArmySlotRuleDisplay>();
  classes.Register<ArmyUnitDropZone>();
  classes.Register<CustomizeArmyScreen>();
  classes.Register<LiftedCard>();
  classes.Register<OpenUnitInspector>();
  classes.Register<SelectedArmyUnitsDisplay>();
  classes.Register<SortByGameMode>();
  classes.Register<SortByHouse>();
  classes.Register<SortByNotAssigned>();
  classes.Register<SortByNotFound>();
  classes.Register<SortByOwned>();
  classes.Register<SortByUID>();
  classes.Register<SortByUnitCategory>();
  classes.Register<SortByUnlockLevel>();
  classes.Register<UnitCopiesDisplay>();
  classes.Register<UnitLibraryDisplay>();
  classes.Register<UnitLibraryEntryDisplay>();
  classes.Register<UnitLockedIndicator>();
  classes.Register<UnitNewIndicator>();
  classes.Register<UnitSelector>();
}

}  // namespace game
