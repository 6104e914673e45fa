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
  classes.Register<ArmyCompleteEvents>("ArmyCompleteEvents");
  classes.Register<ArmyFullEvents>("ArmyFullEvents");
  classes.Register<ArmyScreenPoolableUnitDisplay>("ArmyScreenPoolableUnitDisplay");
  classes.Register<ArmySlotCollectionDisplay>("ArmySlotCollectionDisplay");
  classes.Register<ArmySlotDisplay>("ArmySlotDisplay");
  classes.Register<ArmySlotRuleDisplay>("ArmySlotRuleDisplay");
  classes.Register<ArmyUnitDropZone>("ArmyUnitDropZone");
  classes.Register<CustomizeArmyScreen>("CustomizeArmyScreen");
  classes.Register<LiftedCard>("LiftedCard");
  classes.Register<OpenUnitInspector>("OpenUnitInspector");
  classes.Register<SelectedArmyUnitsDisplay>("SelectedArmyUnitsDisplay");
  classes.Register<SortByGameMode>("SortByGameMode");
  classes.Register<SortByHouse>("SortByHouse");
  classes.Register<SortByNotAssigned>("SortByNotAssigned");
  classes.Register<SortByNotFound>("SortByNotFound");
  classes.Register<SortByOwned>("SortByOwned");
  classes.Register<SortByUID>("SortByUID");
  classes.Register<SortByUnitCategory>("SortByUnitCategory");
  classes.Register<SortByUnlockLevel>("SortByUnlockLevel");
  classes.Register<UnitCopiesDisplay>("UnitCopiesDisplay");
  classes.Register<UnitLibraryDisplay>("UnitLibraryDisplay");
  classes.Register<UnitLibraryEntryDisplay>("UnitLibraryEntryDisplay");
  classes.Register<UnitLockedIndicator>("UnitLockedIndicator");
  classes.Register<UnitNewIndicator>("UnitNewIndicator");
  classes.Register<UnitSelector>("UnitSelector");
}

}  // namespace game
