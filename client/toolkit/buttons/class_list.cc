#include "client/toolkit/buttons/class_list.h"

#include "client/toolkit/buttons/animated_button.h"
#include "client/toolkit/buttons/button_disabler.h"
#include "client/toolkit/buttons/button_event_sender.h"
#include "client/toolkit/buttons/button_facade.h"
#include "client/toolkit/buttons/click_sound.h"
#include "client/toolkit/buttons/haptic_feedback.h"
#include "client/toolkit/buttons/limited_input_fields.h"
#include "client/toolkit/unused/coupled_objects.h"
#include "client/toolkit/unused/event_button.h"
#include "client/toolkit/unused/toggle_state_events.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterButtonClasses(ClassRegistry& classes) {
  classes.Register<AnimatedButton>();
  classes.Register<ButtonLockedState>();
  classes.Register<ButtonUnlockState>();
  classes.Register<LockableButton>();
  classes.Register<ButtonDisabler>();
  classes.Register<ButtonEventSender>();
  classes.Register<ButtonFacade>();
  classes.Register<ButtonHapticFeedback>();
  classes.Register<ClickSound>();
  classes.Register<DescriptionInputField>();
  classes.Register<EventButton>();
  classes.Register<HapticFeedbackExecuter>();
  classes.Register<HideObjectsOnMaxSliderValue>();
  classes.Register<NameInputField>();
  classes.Register<ToggleSetActive>();
  classes.Register<ToggleStateEvents>();
}

}  // namespace game
