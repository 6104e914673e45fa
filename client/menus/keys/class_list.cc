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
  classes.Register<BonusForgeFullState>();
  classes.Register<BonusForgeLockedState>();
  classes.Register<BonusForgeProgressState>();
  classes.Register<BonusKeyForgeDisplay>();
  classes.Register<CompoundGachaKeyDisplay>("CompoundGachaKeyDisplay");
  classes.Register<ForgeCollectionDisplay>();
  classes.Register<ForgeCraftState>();
  classes.Register<ForgeCraftingState>();
  classes.Register<ForgeDisplay>();
  classes.Register<ForgeEmptyState>();
  classes.Register<ForgeUseState>();
  classes.Register<FreeKeyButton>();
  classes.Register<GachaKeyCollectionDisplay>("GachaKeyCollectionDisplay");
  classes.Register<KeyCatalystChanceDisplay>();
  classes.Register<KeyCraftingScreen>();
  classes.Register<KeyCraftingUnitRewardPromise>();
  classes.Register<KeyHardCurrencyDisplay>();
  classes.Register<KeyHousesDisplay>();
  classes.Register<KeyIconDisplay>();
  classes.Register<KeyInfoPopup>();
  classes.Register<KeyMakerScreen>();
  classes.Register<KeyNameDisplay>();
  classes.Register<KeyRaritiesDisplay>();
  classes.Register<KeySoftCurrencyDisplay>();
  classes.Register<KeyStyleLibrary>();
  classes.Register<KeyTotalUnitsDisplay>();
  classes.Register<KeyTypeCollectionDisplay>();
  classes.Register<KeyTypeDisplay>();
  classes.Register<GatedButton<WhyNoVersus>>("NextBattleButton");
  classes.Register<GatedButton<WhyNoStory>>("NextSiegeButton");
}

}  // namespace game
