#include "client/units/class_list.h"

#include "client/units/army_selector.h"
#include "client/units/component_stat_display.h"
#include "client/units/components_display.h"
#include "client/units/gacha_sounds.h"
#include "client/units/house_displays.h"
#include "client/units/item_displays.h"
#include "client/units/portrait_atlas.h"
#include "client/units/unit_icons.h"
#include "client/units/unit_inspect_model_display.h"
#include "client/units/unit_kind_displays.h"
#include "client/units/unit_portrait.h"
#include "client/units/unit_progression_display.h"
#include "client/units/unit_states.h"
#include "client/units/unit_text_displays.h"
#include "client/units/unused/class_list.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterUnitDisplays(ClassRegistry& classes) {
  classes.Register<AlreadyEquipedState>();
  classes.Register<ApplyHouseColorToGradient>();
  classes.Register<ApplyHouseColorToGraphic>();
  classes.Register<ArmyNameDisplay>();
  classes.Register<ArmySelector>();
  classes.Register<AvailableState>();
  classes.Register<CatalystDisplay>();
  classes.Register<ChosenEntityTypeDisplay>();
  classes.Register<ComponentStatCollectionDisplay>();
  classes.Register<ComponentStatDisplay>();
  classes.Register<CompoundObjectDisplay<Shared<PlayerArmy>>>("CompoundArmyDisplay");
  classes.Register<CompoundEntityDisplay>("CompoundEntityDisplay");
  classes.Register<ConflictingHouseInArmyState>();
  classes.Register<EntityCollectionDisplay>("EntityCollectionDisplay");
  classes.Register<FortressComponentsDisplay>();
  classes.Register<GachaUnitAudio>();
  classes.Register<GachaVoicePlayer>();
  classes.Register<NotInInventoryState>();
  classes.Register<PortraitAtlasCreator>();
  classes.Register<PortraitStudio>();
  classes.Register<PowerComponentsDisplay>();
  classes.Register<PowerDisplay>();
  classes.Register<PowerOwnerName>();
  classes.Register<StatStyleLibrary>();
  classes.Register<UnitCategoryIconDisplay>();
  classes.Register<UnitCategoryNameDisplay>();
  classes.Register<UnitComponentsDisplay>();
  classes.Register<UnitCooldownDisplay>();
  classes.Register<UnitDescriptionDisplay>();
  classes.Register<UnitHouseIconDisplay>();
  classes.Register<UnitIconDisplay>();
  classes.Register<UnitIconPreloader>();
  classes.Register<UnitInspectComponentsDisplay>();
  classes.Register<UnitInspectModelDisplay>();
  classes.Register<UnitLevelDisplay>();
  classes.Register<UnitNameDisplay>();
  classes.Register<UnitPortrait>();
  classes.Register<UnitPortraitCollectionDisplay>();
  classes.Register<UnitPortraitManager>();
  classes.Register<UnitProgressionDisplay>();
  classes.Register<UnitProgressionDisplayController>();
  classes.Register<UnitRankIconDisplay>();
  classes.Register<UnitRarityIconDisplay>();
  classes.Register<UnitSubtitleDisplay>();
  classes.Register<UnitTitleDisplay>();
  RegisterUnusedUnitDisplays(classes);
}

}  // namespace game
