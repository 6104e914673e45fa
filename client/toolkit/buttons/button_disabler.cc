#include "client/toolkit/buttons/button_disabler.h"

#include "client/toolkit/displays/animated_progress.h"
#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/scene/instantiate.h"
#include "engine/widgets/button.h"

namespace game {

void ButtonDisabler::Describe(Fields& fields) {
  fields.Add("disabledDuration", disabledDuration_);
  fields.Add("graphicsTemplate", graphicsTemplate_);
}

void ButtonDisabler::SetDisabledDuration(float seconds) {
  disabledDuration_ = seconds;
  if (isRunning_) seconds > 0 ? StartDisabling() : EndDisabling();
}

void ButtonDisabler::OnStart() {
  if (disabledDuration_ > 0) StartDisabling();
}

void ButtonDisabler::OnFrame() {
  if (!isRunning_) return;
  timePassed_ += Time().UnscaledDeltaTime();
  if (IsTimeReached(timePassed_, disabledDuration_)) EndDisabling();
}

void ButtonDisabler::StartDisabling() {
  GetComponent<Button>()->SetInteractable(false);
  timePassed_ = 0;
  isRunning_ = true;
  RemoveGraphics();
  if (!graphicsTemplate_) return;
  graphicsInstance_ = Instantiate(*graphicsTemplate_, &Owner());
  graphicsInstance_->SetProgressAnimated(0, disabledDuration_, disabledDuration_, disabledDuration_);
}

void ButtonDisabler::EndDisabling() {
  isRunning_ = false;
  RemoveGraphics();
  GetComponent<Button>()->SetInteractable(true);
}

void ButtonDisabler::RemoveGraphics() {
  if (graphicsInstance_) graphicsInstance_->Owner().DestroyImmediate();
}

}  // namespace game
