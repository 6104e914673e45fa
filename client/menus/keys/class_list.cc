#include "client/menus/keys/class_list.h"

#include "client/menus/keys/key_displays.h"
#include "client/menus/keys/key_type_displays.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterKeys(ClassRegistry& classes) {
  classes.Register<CompoundGachaKeyDisplay>("CompoundGachaKeyDisplay");
  classes.Register<GachaKeyCollectionDisplay>("GachaKeyCollectionDisplay");
  classes.Register<KeyCatalystChanceDisplay>("KeyCatalystChanceDisplay");
  classes.Register<KeyCraftingUnitRewardPromise>("KeyCraftingUnitRewardPromise");
  classes.Register<KeyHardCurrencyDisplay>("KeyHardCurrencyDisplay");
  classes.Register<KeyHousesDisplay>("KeyHousesDisplay");
  classes.Register<KeyIconDisplay>("KeyIconDisplay");
  classes.Register<KeyInfoPopup>("KeyInfoPopup");
  classes.Register<KeyNameDisplay>("KeyNameDisplay");
  classes.Register<KeyRaritiesDisplay>("KeyRaritiesDisplay");
  classes.Register<KeySoftCurrencyDisplay>("KeySoftCurrencyDisplay");
  classes.Register<KeyStyleLibrary>("KeyStyleLibrary");
  classes.Register<KeyTotalUnitsDisplay>("KeyTotalUnitsDisplay");
  classes.Register<KeyTypeCollectionDisplay>("KeyTypeCollectionDisplay");
  classes.Register<KeyTypeDisplay>("KeyTypeDisplay");
}

}  // namespace game
