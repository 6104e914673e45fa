#include "client/toolkit/buttons/class_list.h"

#include "client/toolkit/buttons/animated_button.h"
#include "client/toolkit/buttons/button_disabler.h"
#include "client/toolkit/buttons/button_event_sender.h"
#include "client/toolkit/buttons/button_facade.h"
#include "client/toolkit/buttons/click_sound.h"
#include "client/toolkit/buttons/coupled_objects.h"
#include "client/toolkit/buttons/event_button.h"
#include "client/toolkit/buttons/haptic_feedback.h"
#include "client/toolkit/buttons/limited_input_fields.h"
#include "client/toolkit/buttons/toggle_state_events.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterButtonClasses(ClassRegistry& classes) {
  classes.Register<AnimatedButton>("AnimatedButton");
  classes.Register<ButtonLockedState>("ButtonLockedState");
  classes.Register<ButtonUnlockState>("ButtonUnlockState");
  classes.Register<LockableButton>("LockableButton");
  classes.Register<ButtonDisabler>("ButtonDisabler");
  classes.Register<ButtonEventSender>("ButtonEventSender");
  classes.Register<ButtonFacade>("ButtonFacade");
  classes.Register<ButtonHapticFeedback>("ButtonHapticFeedback");
  classes.Register<ClickSound>("ClickSound");
  classes.Register<DescriptionInputField>("DescriptionInputField");
  classes.Register<EventButton>("EventButton");
  classes.Register<HapticFeedbackExecuter>("HapticFeedbackExecuter");
  classes.Register<HideObjectsOnMaxSliderValue>("HideObjectsOnMaxSliderValue");
  classes.Register<NameInputField>("NameInputField");
  classes.Register<ToggleSetActive>("ToggleSetActive");
  classes.Register<ToggleStateEvents>("ToggleStateEvents");
}

}  // namespace game
