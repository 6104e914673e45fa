#include "client/menus/tutorial/menu_object_finders.h"

#include "client/content/documents.h"
#include "client/player/data/player_data_service.h"
#include "client/player/units/unit_lookups.h"
#include "schemas/configuration.pb.h"
#include "simulation/entities/entity.h"

namespace game {

void SceneObjectFinderUnitLibraryEntryDisplay::Describe(Fields& fields) {
  SceneObjectFinderBase::Describe(fields);
  fields.Add("needsToBeInInventory", needsToBeInInventory_);
  fields.Add("unitID", unitID_);
  fields.Add("isEquipped", isEquipped_);
  fields.Add("hasUpgrades", hasUpgrades_);
}

bool SceneObjectFinderUnitLibraryEntryDisplay::IsValidComponent(UnitLibraryEntryDisplay& entry) {
  const Shared<Entity>& unit = entry.Data();
  if (!unit || (!unitID_.empty() && unit->UID() != unitID_)) return false;
  const LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  if (needsToBeInInventory_ && !player.GetUnit(unit->UID())) return false;
  if (isEquipped_.IsActive) {
    const auto army = player.ActiveArmy();
    if ((army && army->Contains(unit->UID())) != isEquipped_.Value) return false;
  }
  return !hasUpgrades_.IsActive ||
         IsUpgradeAvailable(unit.get(), GetDocument<core::GameConfig>()->unitupgrades()) == hasUpgrades_.Value;
}

}  // namespace game
