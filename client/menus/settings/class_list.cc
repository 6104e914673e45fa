#include "client/menus/settings/class_list.h"

#include "client/menus/settings/account_popups.h"
#include "client/menus/settings/change_name_popup.h"
#include "client/menus/settings/languages_entry_creator.h"
#include "client/menus/settings/setting_widgets.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterSettingsMenu(ClassRegistry& classes) {
  classes.Register<AccountsPopup>("AccountsPopup");
  classes.Register<ChangeNameButton>("ChangeNameButton");
  classes.Register<ChangeNamePopup>("ChangeNamePopup");
  classes.Register<LanguagesEntryCreator>("LanguagesEntryCreator");
  classes.Register<LinkDevicePopup>("LinkDevicePopup");
  classes.Register<LoadSavePopup>("LoadSavePopup");
  classes.Register<SavedGameTrigger>("SavedGameTrigger");
  classes.Register<SliderValueText>("SliderValueText");
  classes.Register<VolumeSlider>("VolumeSlider");
}

}  // namespace game
