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
#include "client/units/unit_unlock_reward_collection_display.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterUnitDisplays(ClassRegistry& classes) {
  classes.Register<AlreadyEquipedState>("AlreadyEquipedState");
  classes.Register<ApplyHouseColorToGradient>("ApplyHouseColorToGradient");
  classes.Register<ApplyHouseColorToGraphic>("ApplyHouseColorToGraphic");
  classes.Register<ApplyHouseColorToText>("ApplyHouseColorToText");
  classes.Register<ArmyNameDisplay>("ArmyNameDisplay");
  classes.Register<ArmySelector>("ArmySelector");
  classes.Register<AvailableState>("AvailableState");
  classes.Register<CatalystDisplay>("CatalystDisplay");
  classes.Register<ChosenEntityTypeDisplay>("ChosenEntityTypeDisplay");
  classes.Register<ComponentStatCollectionDisplay>("ComponentStatCollectionDisplay");
  classes.Register<ComponentStatDisplay>("ComponentStatDisplay");
  classes.Register<CompoundObjectDisplay<Shared<PlayerArmy>>>("CompoundArmyDisplay");
  classes.Register<CompoundEntityDisplay>("CompoundEntityDisplay");
  classes.Register<ConflictingHouseInArmyState>("ConflictingHouseInArmyState");
  classes.Register<EntityCollectionDisplay>("EntityCollectionDisplay");
  classes.Register<FortressComponentsDisplay>("FortressComponentsDisplay");
  classes.Register<GachaUnitAudio>("GachaUnitAudio");
  classes.Register<GachaVoicePlayer>("GachaVoicePlayer");
  classes.Register<NotInInventoryState>("NotInInventoryState");
  classes.Register<PortraitAtlasCreator>("PortraitAtlasCreator");
  classes.Register<PortraitStudio>("PortraitStudio");
  classes.Register<PowerComponentsDisplay>("PowerComponentsDisplay");
  classes.Register<PowerDisplay>("PowerDisplay");
  classes.Register<PowerOwnerName>("PowerOwnerName");
  classes.Register<StatStyleLibrary>("StatStyleLibrary");
  classes.Register<UnitCategoryIconDisplay>("UnitCategoryIconDisplay");
  classes.Register<UnitCategoryNameDisplay>("UnitCategoryNameDisplay");
  classes.Register<UnitComponentsDisplay>("UnitComponentsDisplay");
  classes.Register<UnitCooldownDisplay>("UnitCooldownDisplay");
  classes.Register<UnitDescriptionDisplay>("UnitDescriptionDisplay");
  classes.Register<UnitHouseIconDisplay>("UnitHouseIconDisplay");
  classes.Register<UnitIconDisplay>("UnitIconDisplay");
  classes.Register<UnitIconPreloader>("UnitIconPreloader");
  classes.Register<UnitInspectComponentsDisplay>("UnitInspectComponentsDisplay");
  classes.Register<UnitInspectModelDisplay>("UnitInspectModelDisplay");
  classes.Register<UnitLevelDisplay>("UnitLevelDisplay");
  classes.Register<UnitNameDisplay>("UnitNameDisplay");
  classes.Register<UnitPortrait>("UnitPortrait");
  classes.Register<UnitPortraitCollectionDisplay>("UnitPortraitCollectionDisplay");
  classes.Register<UnitPortraitManager>("UnitPortraitManager");
  classes.Register<UnitProgressionDisplay>("UnitProgressionDisplay");
  classes.Register<UnitProgressionDisplayController>("UnitProgressionDisplayController");
  classes.Register<UnitRankIconDisplay>("UnitRankIconDisplay");
  classes.Register<UnitRarityIconDisplay>("UnitRarityIconDisplay");
  classes.Register<UnitSubtitleDisplay>("UnitSubtitleDisplay");
  classes.Register<UnitTitleDisplay>("UnitTitleDisplay");
  classes.Register<UnitUnlockRewardCollectionDisplay>("UnitUnlockRewardCollectionDisplay");
}

}  // namespace game
