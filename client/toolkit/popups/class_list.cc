#include "client/toolkit/popups/class_list.h"

#include "client/toolkit/popups/alert_manager.h"
#include "client/toolkit/popups/popup.h"
#include "client/toolkit/popups/popup_background.h"
#include "client/toolkit/popups/popup_sounds.h"
#include "client/toolkit/popups/spinner.h"
#include "client/toolkit/popups/text_selection_popup.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterPopupClasses(ClassRegistry& classes) {
  classes.Register<AlertManager>();
  classes.Register<Popup>();
  classes.Register<PopupBackground>();
  classes.Register<PopupHeader>();
  classes.Register<PopupMessage>();
  classes.Register<PopupSounds>();
  classes.Register<Spinner>();
  classes.Register<SpinnerPopup>();
  classes.Register<TextSelectionPopup>();
}

}  // namespace game
