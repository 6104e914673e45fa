#include "client/toolkit/unused/scrollbar_hider.h"

#include <utility>

#include "engine/animation/tiny_tween.h"
#include "engine/assets/codecs.h"
#include "engine/widgets/scrollbar.h"

namespace game {

void ScrollbarHider::Describe(Fields& fields) {
  fields.Add("fadingRoot", fadingRoot_);
  fields.Add("initialWaitUntilHiding", initialWaitUntilHiding_);
  fields.Add("hideThreshold", hideThreshold_);
  fields.Add("hideDuration", hideDuration_);
}

void ScrollbarHider::OnEnabled() {
  if (!fadingRoot_) fadingRoot_ = GetComponentInParents<CanvasGroup>();
  GetComponent<Scrollbar>()->ValueChanged.Subscribe<&ScrollbarHider::OnValueChanged>(this);
  ShowFor(initialWaitUntilHiding_);
}

void ScrollbarHider::OnDisabled() {
  StopAllRoutines();
  if (const Ref<Scrollbar> bar = GetComponent<Scrollbar>()) bar->ValueChanged.UnsubscribeAll(this);
}

void ScrollbarHider::OnValueChanged(float) {
  // The first change comes from the scroll view, which sets the bar up.
  if (std::exchange(hasSkippedInitialValue_, true)) ShowFor(hideThreshold_);
}

void ScrollbarHider::ShowFor(float seconds) {
  StopAllRoutines();
  fadingRoot_->SetAlpha(1);
  Start(TinyTween::Tween(seconds, hideDuration_, [this](float progress) { fadingRoot_->SetAlpha(1 - progress); }));
}

}  // namespace game
