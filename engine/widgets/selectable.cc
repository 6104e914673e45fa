/*
 * Reduces presses, hovering and usability to one of four states, and shows it as a tint and, if
 * asked, as animator bools. The pointer handlers record which finger presses and whether the mouse
 * is over the widget, then call `RefreshState`, which acts only if the result differs from
 * `shownState_`. A fade runs on the app's `Animating` signal, to which the widget is subscribed
 * just while it fades. Disabling drops the press, the hover, the fade and the selection.
 */
#include "engine/widgets/selectable.h"

#include <utility>

#include "engine/animation/animator.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/input/event_system.h"

namespace game {
namespace {

constexpr float TINT_FADE_SECONDS = 0.1f;

}  // namespace

void Selectable::Colors::Describe(Fields& fields) {
  fields.Add("normal", Normal);
  fields.Add("hovered", Hovered);
  fields.Add("pressed", Pressed);
  fields.Add("disabled", Disabled);
}

void Selectable::Describe(Fields& fields) {
  fields.Add("interactable", isInteractable_);
  fields.Add("targetGraphic", targetGraphic_);
  fields.Add("colors", colors_);
  fields.Add("tints", tints_);
  fields.Add("animates", animates_);
  fields.Add("SetInteractable", &Selectable::SetInteractable);
  fields.Add("Select", &Selectable::Select);
}

bool Selectable::IsInteractable() const { return isInteractable_ && GetGroupState(*this).IsInteractable; }

void Selectable::SetInteractable(bool isInteractable) {
  isInteractable_ = isInteractable;
  RefreshState();
}

// Disabled outranks pressed, and pressed outranks hovered. A finger that slides off keeps its
// press, so the widget looks pressed again when it slides back.
Selectable::State Selectable::GetState() const {
  if (!IsInteractable()) return State::Disabled;
  if (pressingPointer_ && (isPressInside_ || StaysPressedOutside())) return State::Pressed;
  return isUnderMouse_ ? State::Hovered : State::Normal;
}

bool Selectable::IsSelected() const { return EventSystem::Current().Selected() == &Owner(); }

void Selectable::Select() {
  if (IsUsable()) EventSystem::Current().SetSelected(&Owner());
}

Graphic* Selectable::TargetGraphic() const {
  return targetGraphic_ ? targetGraphic_.Get() : GetComponent<Graphic>().Get();
}

void Selectable::SetColors(const Colors& colors) {
  colors_ = colors;
  if (IsActiveAndEnabled()) FadeTint(0);
}

void Selectable::OnPointerEnter(PointerEventData& event) {
  if (IsPressedBy(event)) isPressInside_ = true;
  if (event.PointerId == MOUSE_FINGER) isUnderMouse_ = true;
  RefreshState();
}

void Selectable::OnPointerExit(PointerEventData& event) {
  if (IsPressedBy(event)) isPressInside_ = false;
  if (event.PointerId == MOUSE_FINGER) isUnderMouse_ = false;
  RefreshState();
}

void Selectable::OnPointerDown(PointerEventData& event) {
  // A second finger can't take over the press, so lifting it doesn't end the first one's.
  if (!Accepts(event) || pressingPointer_) return;
  pressingPointer_ = event.PointerId;
  isPressInside_ = true;
  RefreshState();
  Select();
}

void Selectable::OnPointerUp(PointerEventData& event) {
  if (IsPressedBy(event)) pressingPointer_.reset();
  RefreshState();
}

void Selectable::OnEnabled() {
  enabledFrame_ = Time().FrameCount();
  // Set directly, because `RefreshState` would skip the bools and the tint if the state were the
  // same as before.
  shownState_ = GetState();
  SetAnimatorParameters();
  FadeTint(0);
}

void Selectable::OnDisabled() {
  pressingPointer_.reset();
  isUnderMouse_ = false;
  // A fade left subscribed would go on tinting over the white that follows.
  App::Current().Animating.Unsubscribe<&Selectable::OnAnimating>(this);
  SetTint(WHITE);
  Deselect();
}

void Selectable::Deselect() {
  if (!IsSelected()) return;
  EventSystem::Current().SetSelected(nullptr);
  // Events don't reach a disabled component.
  BaseEventData event;
  if (!IsActiveAndEnabled()) OnDeselect(event);
}

void Selectable::RefreshState() {
  // The last shown state stays while it is disabled; `OnEnabled` works it out anew.
  if (!IsActiveAndEnabled()) return;
  const State state = GetState();
  if (std::exchange(shownState_, state) == state) return;
  SetAnimatorParameters();
  // Even the shortest tap has to be seen.
  FadeTint(state == State::Pressed ? 0 : TINT_FADE_SECONDS);
  if (state == State::Disabled) Deselect();
}

void Selectable::SetAnimatorParameters() {
  const Ref<Animator> animator = animates_ ? GetComponent<Animator>() : nullptr;
  if (!animator) return;
  animator->SetBool("Hovered", shownState_ == State::Hovered);
  animator->SetBool("Pressed", shownState_ == State::Pressed);
  animator->SetBool("Disabled", shownState_ == State::Disabled);
}

Color Selectable::StateColor() const {
  // In the order of `State`, whose number is the index.
  const Color colors[] = {colors_.Normal, colors_.Hovered, colors_.Pressed, colors_.Disabled};
  return colors[static_cast<int>(shownState_)];
}

void Selectable::FadeTint(float seconds) {
  Signal<>& animating = App::Current().Animating;
  // Ends a running fade first, so that two never run at once.
  animating.Unsubscribe<&Selectable::OnAnimating>(this);
  fadeSecondsLeft_ = seconds;
  // What changes before the widget is first drawn isn't faded.
  if (seconds > 0 && Time().FrameCount() > enabledFrame_) {
    animating.Subscribe<&Selectable::OnAnimating>(this);
  } else {
    SetTint(StateColor());
  }
}

void Selectable::OnAnimating() {
  const float seconds = Time().UnscaledDeltaTime();
  if (seconds >= fadeSecondsLeft_) return FadeTint(0);
  // The step is a share of the time left, since `tint_` has already moved. With 0.1 s left and
  // frames of 0.025 s it goes 1/4 of the way, then 1/3 of the rest, which is half in all, so the
  // fade is even.
  SetTint(Lerp(tint_, StateColor(), seconds / fadeSecondsLeft_));
  fadeSecondsLeft_ -= seconds;
}

void Selectable::SetTint(Color tint) {
  tint_ = tint;
  if (Graphic* graphic = TargetGraphic(); graphic && tints_) graphic->SetTint(tint);
}

}  // namespace game
