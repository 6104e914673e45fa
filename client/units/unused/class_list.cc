#include "client/units/unused/class_list.h"

#include "client/units/unused/apply_house_color_to_text.h"
#include "client/units/unused/unit_unlock_reward_collection_display.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterUnusedUnitDisplays(ClassRegistry& classes) {
  classes.Register<ApplyHouseColorToText>();
  classes.Register<UnitUnlockRewardCollectionDisplay>();
}

}  // namespace game
