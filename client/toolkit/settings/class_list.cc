/*
 * Registers the settings screen's component classes under explicit names. The strings are separate
 * from the C++ identifiers, so renaming a class leaves its registered name as it was.
 */
#include "client/toolkit/settings/class_list.h"

#include "client/toolkit/settings/languages_entry_creator.h"
#include "client/toolkit/settings/player_name_display.h"
#include "client/toolkit/settings/quit_game_popup.h"
#include "client/toolkit/settings/ui_size_toggle.h"

namespace game {

void RegisterSettingsScreenClasses(ClassRegistry& classes) {
  classes.Register<LanguagesEntryCreator>("LanguagesEntryCreator");
  classes.Register<PlayerNameDisplay>("PlayerNameDisplay");
  classes.Register<QuitGamePopup>("QuitGamePopup");
  classes.Register<UISizeToggle>("UISizeToggle");
}

}  // namespace game
