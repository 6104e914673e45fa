/*
 * Adds the component classes of the settings menu to the registry that the caller passes, with one
 * call for each class, in alphabetical order. A new component here needs its header included and
 * its own call.
 */
#include "client/menus/settings/class_list.h"

#include "client/menus/settings/account_popups.h"
#include "client/menus/settings/change_name_popup.h"
#include "client/menus/settings/languages_entry_creator.h"
#include "client/menus/settings/setting_widgets.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterSettingsMenu(ClassRegistry& classes) {
  classes.Register<AccountsPopup>();
  classes.Register<ChangeNameButton>();
  classes.Register<ChangeNamePopup>();
  classes.Register<LanguagesEntryCreator>();
  classes.Register<LinkDevicePopup>();
  classes.Register<LoadSavePopup>();
  classes.Register<SavedGameTrigger>();
  classes.Register<SliderValueText>();
  classes.Register<VolumeSlider>();
}

}  // namespace game
