#include "client/menus/unused/tutorial_acting_behaviours.h"

#include "client/battle/effects/basic_effect.h"
#include "client/menus/tutorial/tutorial_progress.h"
#include "client/player/tutorial/tutorial_service.h"
#include "client/toolkit/unused/animate_image_fill.h"
#include "engine/audio/ui_audio.h"

namespace game {

void TutorialBehaviourPlayUIAudio::Describe(Fields& fields) {
  TutorialBehaviourBase::Describe(fields);
  fields.Add("target", target_);
}

void TutorialBehaviourPlayUIAudio::ExecuteBehaviour() {
  target_.ClearTarget();
  if (const auto audio = target_.FindComponent<UIAudio>()) audio->Play();
}

void TutorialBehaviourFireEvent::Describe(Fields& fields) {
  TutorialBehaviourBase::Describe(fields);
  fields.Add("eventName", eventName_);
}

void TutorialBehaviourFireEvent::ExecuteBehaviour() {
  if (eventChannel_) SendEvent(eventName_);
}

void TutorialBehaviourAnimateImageFill::Describe(Fields& fields) {
  TutorialBehaviourBase::Describe(fields);
  fields.Add("target", target_);
  fields.Add("startFillAmount", startFillAmount_);
  fields.Add("targetFillAmount", targetFillAmount_);
  fields.Add("animationDuration", animationDuration_);
}

void TutorialBehaviourAnimateImageFill::ExecuteBehaviour() {
  if (target_) target_->StartAnimation(startFillAmount_, targetFillAmount_, animationDuration_);
}

void TutorialBehaviourAnimateImageFill::UndoBehaviour() {
  if (target_) target_->CancelAnimation();
}

void TutorialBehaviourCommandBasicEffect::Describe(Fields& fields) {
  TutorialBehaviourBase::Describe(fields);
  fields.Add("target", target_);
  fields.Add("command", command_);
}

void TutorialBehaviourCommandBasicEffect::ExecuteBehaviour() {
  target_.ClearTarget();
  const auto effect = target_.FindComponent<IBasicEffect>();
  if (effect) command_ == EffectCommandType::Play ? effect->Play() : effect->Stop();
}

void TutorialBehaviourDeactivateSteps::Describe(Fields& fields) {
  TutorialBehaviourBase::Describe(fields);
  fields.Add("stepsIdsToDeactivate", stepsIdsToDeactivate_);
}

void TutorialBehaviourDeactivateSteps::ExecuteBehaviour() {
  const TutorialService::StepIds steps(stepsIdsToDeactivate_.begin(), stepsIdsToDeactivate_.end());
  Services::Get<TutorialService>().CloseActiveTutorials(steps.empty() ? nullptr : &steps);
}

void TutorialBehaviourReturnToMain::ExecuteBehaviour() { Services::Get<TutorialService>().ReturnToMainMenu(); }

void TutorialBehaviourSetTutorialProgress::Describe(Fields& fields) {
  TutorialBehaviourBase::Describe(fields);
  fields.Add("target", target_);
  fields.Add("doneChapterId", doneChapterId_);
  fields.Add("animationDuration", animationDuration_);
  fields.Add("startFillAmount", startFillAmount_);
  fields.Add("targetFillAmount", targetFillAmount_);
}

void TutorialBehaviourSetTutorialProgress::ExecuteBehaviour() {
  if (!target_) return;
  if (doneChapterId_.empty()) {
    target_->StartAnimation(startFillAmount_, targetFillAmount_, animationDuration_);
  } else {
    target_->AnimateChapterDone(doneChapterId_, animationDuration_);
  }
}

void TutorialBehaviourSetTutorialProgress::UndoBehaviour() {
  if (target_) target_->CancelAnimation();
}

}  // namespace game
