#include "client/menus/tutorial/behaviours/tooltip_behaviours.h"

#include "client/player/tutorial/tutorial_service.h"
#include "engine/scene/instantiate.h"

namespace game {
namespace {

Ref<SceneObject> Cover(SceneObject& target, const Ref<SceneObject>& original) {
  const Ref<SceneObject> copy = Instantiate(*original, &target);
  copy->GetTransform().SetLocalScale(Vector3(1));
  GetRectTransform(*copy).FillParent();
  return copy;
}

}  // namespace

void TutorialBehaviourTooltip::Describe(Fields& fields) {
  TutorialBehaviourBase::Describe(fields);
  fields.Add("target", target_);
  fields.Add("createTooltip", createTooltip_);
  fields.Add("tooltipTemplate", tooltipTemplate_);
  fields.Add("tooltipData", tooltipData_);
  fields.Add("sideOverride", sideOverride_);
  fields.Add("openImmediately", openImmediately_);
  fields.Add("completeStepOnClose", completeStepOnClose_);
  fields.Add("overrideTooltipInputBlock", overrideTooltipInputBlock_);
  fields.Add("overrideTooltipDarkening", overrideTooltipDarkening_);
  fields.Add("overrideTooltipDarkeningDelay", overrideTooltipDarkeningDelay_);
  fields.Add("createHighlight", createHighlight_);
  fields.Add("highlightTemplate", highlightTemplate_);
}

void TutorialBehaviourTooltip::ExecuteBehaviour() {
  target_.ClearTarget();
  const Ref<SceneObject> target = target_.Target();
  if (!target) return;
  // The line lies over the highlight, which may darken the screen.
  if (createHighlight_) highlightInstance_ = Cover(*target, highlightTemplate_);
  if (!createTooltip_) return;
  tooltipInstance_ = Cover(*target, tooltipTemplate_);
  OpenTooltip();
}

void TutorialBehaviourTooltip::OpenTooltip() {
  const Ref<Tooltip> tooltip = tooltipInstance_->GetComponent<Tooltip>();
  // It covers its target, whose taps it must not catch once it is closed.
  if (openImmediately_) tooltip->SetOpenType(TooltipOpenType::ExternalCallOnly);
  tooltip->SetContentData(tooltipData_);
  if (completeStepOnClose_) tooltip->TooltipClosed.Subscribe<&TutorialBehaviourTooltip::OnTooltipClosed>(this);
  if (overrideTooltipInputBlock_.IsActive) tooltip->SetBlockInput(overrideTooltipInputBlock_.Value);
  if (overrideTooltipDarkening_.IsActive) tooltip->DarkenInputBlockArea = overrideTooltipDarkening_.Value;
  if (overrideTooltipDarkeningDelay_.IsActive) tooltip->DarkenDelay = overrideTooltipDarkeningDelay_.Value;
  if (sideOverride_ != TooltipSide::None) tooltip->SideOverride = sideOverride_;
  if (openImmediately_) tooltip->OpenTooltip();
}

/// A tooltip also closes when its target leaves the screen, but then the player hasn't closed it.
void TutorialBehaviourTooltip::OnTooltipClosed() {
  if (Step() && tooltipInstance_->GetComponent<Tooltip>()->IsActiveAndEnabled()) Step()->Complete();
}

void TutorialBehaviourTooltip::OnFrame() {
  if (!Step()) return;
  if (target_.HasMoved()) UndoBehaviour();
  if (createTooltip_ ? !tooltipInstance_ : createHighlight_ && !highlightInstance_) ExecuteBehaviour();
}

void TutorialBehaviourTooltip::UndoBehaviour() {
  if (tooltipInstance_) {
    // Only a player who closes it has read it.
    tooltipInstance_->GetComponent<Tooltip>()->TooltipClosed.UnsubscribeAll(this);
    tooltipInstance_->DestroyImmediate();
  }
  if (highlightInstance_) highlightInstance_->DestroyImmediate();
}

void TutorialBehaviourReturnToMainTooltip::ExecuteBehaviour() {
  const bool isForced = Services::Get<TutorialService>().ReturnType() ==
                        client::TutorialData::ReturnToMainType::TutorialData_ReturnToMainType_Forced;
  overrideTooltipDarkening_ = {true, isForced};
  TutorialBehaviourTooltip::ExecuteBehaviour();
  // Only what takes no taps gets dark.
  if (isForced && !overrideTooltipInputBlock_.IsActive && TooltipInstance()) {
    TooltipInstance()->GetComponent<Tooltip>()->SetBlockInput(true);
  }
}

}  // namespace game
