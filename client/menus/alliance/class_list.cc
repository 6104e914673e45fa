#include "client/menus/alliance/class_list.h"

#include "client/menus/alliance/badge_displays.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterAllianceMenu(ClassRegistry& classes) {
  classes.Register<AllianceBadgeDisplay>("AllianceBadgeDisplay");
  classes.Register<AllianceBadgeListEntryDisplay>("AllianceBadgeListEntryDisplay");
  classes.Register<AllianceBadgeSelectionPopup>("AllianceBadgeSelectionPopup");
}

}  // namespace game
