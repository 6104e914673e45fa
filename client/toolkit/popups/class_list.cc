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
  classes.Register<AlertManager>("AlertManager");
  classes.Register<Popup>("Popup");
  classes.Register<PopupBackground>("PopupBackground");
  classes.Register<PopupHeader>("PopupHeader");
  classes.Register<PopupMessage>("PopupMessage");
  classes.Register<PopupSounds>("PopupSounds");
  classes.Register<Spinner>("Spinner");
  classes.Register<SpinnerPopup>("SpinnerPopup");
  classes.Register<TextSelectionPopup>("TextSelectionPopup");
}

}  // namespace game
