#include "client/menus/unused/tutorial_changing_behaviours.h"

#include "client/toolkit/buttons/animated_button.h"
#include "engine/animation/animator.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/text/label.h"

namespace game {
namespace {

Color WithAlpha(Color color, float alpha) { return {color.r, color.g, color.b, alpha}; }

/// Calls the setter with the option's value, if it is in use, and keeps the one that is there.
template <class T, class Setter>
void Replace(OptionalValue<T>& option, T current, const Setter& set) {
  if (!option.IsActive) return;
  option.OriginalValue = current;
  set(option.Value);
}

template <class T, class Setter>
void Restore(const OptionalValue<T>& option, const Setter& set) {
  if (option.IsActive) set(option.OriginalValue);
}

}  // namespace

void TutorialBehaviourSetSceneObjectActive::Describe(Fields& fields) {
  TutorialBehaviourBase::Describe(fields);
  fields.Add("target", target_);
  fields.Add("isActive", isActive_);
}

void TutorialBehaviourSetSceneObjectActive::ExecuteBehaviour() {
  target_.ClearTarget();
  changed_ = target_.Target();
  if (changed_) Replace(isActive_, changed_->IsActiveSelf(), [this](bool value) { changed_->SetActive(value); });
}

void TutorialBehaviourSetSceneObjectActive::UndoBehaviour() {
  const Ref<SceneObject> changed = std::exchange(changed_, nullptr);
  if (changed) Restore(isActive_, [&](bool value) { changed->SetActive(value); });
}

void TutorialBehaviourSetButtonInteractable::Describe(Fields& fields) {
  TutorialBehaviourChanging::Describe(fields);
  fields.Add("interactable", interactable_);
}

void TutorialBehaviourSetButtonInteractable::Change(Button& button) {
  Replace(interactable_, button.IsInteractableSelf(), [&](bool value) { button.SetInteractable(value); });
}

void TutorialBehaviourSetButtonInteractable::PutBack(Button& button) {
  Restore(interactable_, [&](bool value) { button.SetInteractable(value); });
}

void TutorialBehaviourSetCanvasGroupSettings::Describe(Fields& fields) {
  TutorialBehaviourChanging::Describe(fields);
  fields.Add("alpha", alpha_);
  fields.Add("interactable", interactable_);
}

void TutorialBehaviourSetCanvasGroupSettings::Change(CanvasGroup& group) {
  Replace(alpha_, group.Alpha(), [&](float value) { group.SetAlpha(value); });
  Replace(interactable_, group.IsInteractable(), [&](bool value) { group.SetInteractable(value); });
}

void TutorialBehaviourSetCanvasGroupSettings::PutBack(CanvasGroup& group) {
  Restore(alpha_, [&](float value) { group.SetAlpha(value); });
  Restore(interactable_, [&](bool value) { group.SetInteractable(value); });
}

void TutorialBehaviourSetImageSettings::Describe(Fields& fields) {
  TutorialBehaviourChanging::Describe(fields);
  fields.Add("fillAmount", fillAmount_);
  fields.Add("color", color_);
  fields.Add("alpha", alpha_);
}

void TutorialBehaviourSetImageSettings::Change(Image& image) {
  Replace(fillAmount_, image.FillAmount(), [&](float value) { image.SetFillAmount(value); });
  Replace(color_, image.GetColor(), [&](Color value) { image.SetColor(WithAlpha(value, image.GetColor().a)); });
  Replace(alpha_, image.GetColor().a, [&](float value) { image.SetColor(WithAlpha(image.GetColor(), value)); });
}

void TutorialBehaviourSetImageSettings::PutBack(Image& image) {
  Restore(fillAmount_, [&](float value) { image.SetFillAmount(value); });
  Restore(color_, [&](Color value) { image.SetColor(value); });
  Restore(alpha_, [&](float value) { image.SetColor(WithAlpha(image.GetColor(), value)); });
}

void TutorialBehaviourSetTextSettings::Describe(Fields& fields) {
  TutorialBehaviourChanging::Describe(fields);
  fields.Add("vertexColor", vertexColor_);
}

void TutorialBehaviourSetTextSettings::Change(Label& label) {
  Replace(vertexColor_, label.GetColor(), [&](Color value) { label.SetColor(value); });
}

void TutorialBehaviourSetTextSettings::PutBack(Label& label) {
  Restore(vertexColor_, [&](Color value) { label.SetColor(value); });
}

void TutorialBehaviourSetLocalizeTerm::Describe(Fields& fields) {
  TutorialBehaviourChanging::Describe(fields);
  fields.Add("term", term_);
}

void TutorialBehaviourSetLocalizeTerm::Change(DynamicLocalize& text) {
  originalTerm_ = text.GetTerm();
  text.SetTerm(term_.Key);
}

void TutorialBehaviourSetLocalizeTerm::PutBack(DynamicLocalize& text) { text.SetTerm(originalTerm_); }

void TutorialBehaviourModifyAnimatedButton::AnimationParameter::Describe(Fields& fields) {
  fields.Add("optionIsActive", OptionIsActive);
  fields.Add("parameterName", ParameterName);
  fields.Add("parameterValue", ParameterValue);
}

void TutorialBehaviourModifyAnimatedButton::Describe(Fields& fields) {
  TutorialBehaviourChanging::Describe(fields);
  fields.Add("interactable", interactable_);
  fields.Add("animationParameter", animationParameter_);
}

void TutorialBehaviourModifyAnimatedButton::Change(Button& button) {
  Replace(interactable_, button.IsInteractableSelf(), [&](bool value) { button.SetInteractable(value); });
  animator_ = animationParameter_.OptionIsActive ? target_.FindComponent<Animator>() : nullptr;
  if (!animator_) return;
  originalParameter_ = animator_->GetBool(animationParameter_.ParameterName);
  animator_->SetBool(animationParameter_.ParameterName, animationParameter_.ParameterValue);
}

void TutorialBehaviourModifyAnimatedButton::PutBack(Button& button) {
  Restore(interactable_, [&](bool value) { button.SetInteractable(value); });
  if (animator_) animator_->SetBool(animationParameter_.ParameterName, originalParameter_);
}

void TutorialBehaviourModifyHighlightable::Describe(Fields& fields) {
  TutorialBehaviourChanging::Describe(fields);
  fields.Add("highlighted", highlighted_);
}

void TutorialBehaviourModifyHighlightable::Change(IHighlightable& highlightable) {
  Replace(highlighted_, highlightable.Highlighted(), [&](bool value) { highlightable.SetHighlighted(value); });
}

void TutorialBehaviourModifyHighlightable::PutBack(IHighlightable& highlightable) {
  Restore(highlighted_, [&](bool value) { highlightable.SetHighlighted(value); });
}

void TutorialBehaviourModifyLockable::Describe(Fields& fields) {
  TutorialBehaviourChanging::Describe(fields);
  fields.Add("locked", locked_);
}

void TutorialBehaviourModifyLockable::Change(ILockable& lockable) {
  Replace(locked_, lockable.GetLocked(), [&](bool value) { lockable.SetLocked(value); });
}

void TutorialBehaviourModifyLockable::PutBack(ILockable& lockable) {
  Restore(locked_, [&](bool value) { lockable.SetLocked(value); });
}

}  // namespace game
