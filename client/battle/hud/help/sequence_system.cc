#include "client/battle/hud/help/sequence_system.h"

#include <algorithm>

#include "client/battle/hud/cards/hud_army_displayer.h"
#include "client/player/tutorial/tutorial_service.h"
#include "client/toolkit/sequence_action.h"
#include "engine/assets/codecs.h"

namespace game {

void SequenceStep::Describe(Fields& fields) {
  fields.Add("isEnabled", IsEnabled);
  fields.Add("actionBehaviour", ActionBehaviour);
  fields.Add("conditionBehaviour", ConditionBehaviour);
}

void SequenceStep::Execute() const {
  if (!IsEnabled) return;
  if (ActionBehaviour) {
    for (const Ref<ISequenceAction>& action : ActionBehaviour->GetComponents<ISequenceAction>()) action->Execute();
  }
  if (ConditionBehaviour) {
    for (const auto& condition : ConditionBehaviour->GetComponents<ISequenceCondition>()) {
      condition->ActivateCondition();
    }
  }
}

bool SequenceStep::CheckCondition() const {
  if (!IsEnabled || !ConditionBehaviour) return true;
  return std::ranges::all_of(
      ConditionBehaviour->GetComponents<ISequenceCondition>(),
      [](const Ref<ISequenceCondition>& each) { return each->CheckCondition() || !each->CanStillHold(); });
}

void SequenceSystem::Describe(Fields& fields) { fields.Add("steps", steps_); }

void SequenceSystem::OnFrame() {
  if (startedSteps_ == 0 && !IsReadyToStart()) return;
  while (startedSteps_ < steps_.size()) {
    if (startedSteps_ > 0 && !(IsInteractive && steps_[startedSteps_ - 1].CheckCondition())) return;
    steps_[startedSteps_++].Execute();
  }
}

bool SequenceSystem::IsReadyToStart() const {
  const Ref<TutorialService> tutorial = Services::Find<TutorialService>();
  if (tutorial && !tutorial->TutorialsActive) return false;
  const Ref<HudArmyDisplayer> army = GetComponentInParents<HudArmyDisplayer>();
  return !army || !army->Cards().empty();
}

}  // namespace game
