#include "client/toolkit/buttons/haptic_feedback.h"

#include "engine/app/app.h"
#include "engine/assets/codecs.h"

namespace game {

void HapticFeedback::Impact(HapticFeedbackKind kind) { App::Current().GetDevice().Haptics().Impact(kind); }

void ButtonHapticFeedback::Describe(Fields& fields) {
  ButtonFacade::Describe(fields);
  fields.Add("intensity", intensity_);
  fields.Add("ExecuteHapticFeedback", &ButtonHapticFeedback::ExecuteHapticFeedback);
}

void ButtonHapticFeedback::OnButtonClick() {
  ButtonFacade::OnButtonClick();
  ExecuteHapticFeedback();
}

void HapticFeedbackExecuter::Describe(Fields& fields) {
  fields.Add("intensity", intensity_);
  fields.Add("ExecuteHapticFeedback", &HapticFeedbackExecuter::ExecuteHapticFeedback);
}

}  // namespace game
