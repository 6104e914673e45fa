#include "client/menus/keys/class_list.h"

#include "client/menus/campaign/story_campaigns_button.h"
#include "client/menus/keys/bonus_key_forge.h"
#include "client/menus/keys/forge_display.h"
#include "client/menus/keys/free_key_button.h"
#include "client/menus/keys/key_crafting_screen.h"
#include "client/menus/keys/key_displays.h"
#include "client/menus/keys/key_maker_screen.h"
#include "client/menus/keys/key_type_displays.h"
#include "client/menus/versus/pvp_button.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterKeys(ClassRegistry& classes) {
  classes.Register<BonusForgeFullState>("BonusForgeFullState");
  classes.Register<BonusForgeLockedState>("BonusForgeLockedState");
  classes.Register<BonusForgeProgressState>("BonusForgeProgressState");
  classes.Register<BonusKeyForgeDisplay>("BonusKeyForgeDisplay");
  classes.Register<CompoundGachaKeyDisplay>("CompoundGachaKeyDisplay");
  classes.Register<ForgeCollectionDisplay>("ForgeCollectionDisplay");
  classes.Register<ForgeCraftState>("ForgeCraftState");
  classes.Register<ForgeCraftingState>("ForgeCraftingState");
  classes.Register<ForgeDisplay>("ForgeDisplay");
  classes.Register<ForgeEmptyState>("ForgeEmptyState");
  classes.Register<ForgeUseState>("ForgeUseState");
  classes.Register<FreeKeyButton>("FreeKeyButton");
  classes.Register<GachaKeyCollectionDisplay>("GachaKeyCollectionDisplay");
  classes.Register<KeyCatalystChanceDisplay>("KeyCatalystChanceDisplay");
  classes.Register<KeyCraftingScreen>("KeyCraftingScreen");
  classes.Register<KeyCraftingUnitRewardPromise>("KeyCraftingUnitRewardPromise");
  classes.Register<KeyHardCurrencyDisplay>("KeyHardCurrencyDisplay");
  classes.Register<KeyHousesDisplay>("KeyHousesDisplay");
  classes.Register<KeyIconDisplay>("KeyIconDisplay");
  classes.Register<KeyInfoPopup>("KeyInfoPopup");
  classes.Register<KeyMakerScreen>("KeyMakerScreen");
  classes.Register<KeyNameDisplay>("KeyNameDisplay");
  classes.Register<KeyRaritiesDisplay>("KeyRaritiesDisplay");
  classes.Register<KeySoftCurrencyDisplay>("KeySoftCurrencyDisplay");
  classes.Register<KeyStyleLibrary>("KeyStyleLibrary");
  classes.Register<KeyTotalUnitsDisplay>("KeyTotalUnitsDisplay");
  classes.Register<KeyTypeCollectionDisplay>("KeyTypeCollectionDisplay");
  classes.Register<KeyTypeDisplay>("KeyTypeDisplay");
  classes.Register<KeymakerUnlockedPopup>("KeymakerUnlockedPopup");
  classes.Register<GatedButton<WhyNoVersus>>("NextBattleButton");
  classes.Register<GatedButton<WhyNoStory>>("NextSiegeButton");
}

}  // namespace game
