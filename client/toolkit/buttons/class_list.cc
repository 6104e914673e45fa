#include "client/toolkit/buttons/class_list.h"

#include "client/toolkit/buttons/animated_button.h"
#include "client/toolkit/buttons/button_disabler.h"
#include "client/toolkit/buttons/button_event_sender.h"
#include "client/toolkit/buttons/button_facade.h"
#include "client/toolkit/buttons/click_sound.h"
#include "client/toolkit/buttons/haptic_feedback.h"
#include "client/toolkit/buttons/limited_input_fields.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterButtonClasses(ClassRegistry& classes) {
  classes.Register<AnimatedButton>();
  classes.Register<LockableButton>();
  classes.Register<ButtonDisabler>();
  classes.Register<ButtonEventSender>();
  classes.Register<ButtonFacade>();
  classes.Register<ButtonHapticFeedback>();
  classes.Register<ClickSound>();
  classes.Register<DescriptionInputField>();
  classes.Register<HapticFeedbackExecuter>();
  classes.Register<NameInputField>();
}

}  // namespace game
