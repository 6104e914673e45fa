#include "client/menus/tutorial/tutorial_step.h"

#include <algorithm>

#include "client/player/tutorial/tutorial_service.h"
#include "engine/app/services.h"
#include "engine/assets/codecs.h"

namespace game {

void TutorialStep::Describe(Fields& fields) { fields.Add("stepID", stepID_); }

bool TutorialStep::IsRequirementsMet() const {
  return std::ranges::all_of(GetComponentsInChildren<ITutorialRequirement>(),
                             [](const auto& requirement) { return requirement->IsRequirementMet(); });
}

void TutorialStep::Activate() {
  isActiveOnscreen_ = true;
  for (const auto& activity : GetComponentsInChildren<ITutorialStepActivity>()) {
    // An earlier activity may have ended the step, or destroyed the screen with the other activities.
    if (activity && isActiveOnscreen_) activity->Activate(*this);
  }
}

void TutorialStep::Deactivate() {
  isActiveOnscreen_ = false;
  for (const auto& activity : GetComponentsInChildren<ITutorialStepActivity>()) {
    if (activity) activity->Deactivate();
  }
}

void TutorialStep::Complete() {
  Deactivate();
  // While the client closes, a hook may still complete the step, but the service can be gone.
  if (const auto tutorial = Services::Find<TutorialService>()) tutorial->OnStepDone(stepID_);
}

}  // namespace game
