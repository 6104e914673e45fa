#include "client/menus/tutorial/behaviours/popup_behaviours.h"

#include "client/battle/steps/tip_data.h"
#include "client/player/tutorial/tutorial_service.h"
#include "engine/assets/codecs.h"

namespace game {

void TutorialBehaviourPopup::Describe(Fields& fields) {
  fields.Add("eventName", eventName_);
  fields.Add("completeType", completeType_);
  fields.Add("tipId", tipId_);
}

void TutorialBehaviourPopup::Activate(TutorialStep& step) {
  step_ = &step;
  SetEnabled(true);
}

EventData TutorialBehaviourPopup::GetEventData() {
  const TutorialService::Tip* tip = Services::Get<TutorialService>().GetTipById(tipId_);
  return tip ? MakeTipData(*tip) : PopupTrigger::GetEventData();
}

void TutorialBehaviourPopup::CompleteAt(TutorialPopupCompleteType moment) {
  if (step_ && moment == completeType_) step_->Complete();
}

}  // namespace game
