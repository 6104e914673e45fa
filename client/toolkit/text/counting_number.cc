/*
 * Moves a label's number towards the current datum with a tween, whose steps all go through Show.
 * While nothing has been shown yet or the component is inactive, a new datum skips the tween. A
 * datum that arrives during a count starts a new count from the number then on the label: on the
 * way from 100 to 200, a new target of 50 at 150 counts from 150 down to 50.
 */
#include "client/toolkit/text/counting_number.h"

#include <cmath>

#include "client/toolkit/text/number_text.h"
#include "engine/animation/tiny_tween.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/text/label.h"

namespace game {

void CountingNumber::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("label", label_);
  fields.Add("duration", duration_);
  fields.Add("SkipToEnd", &CountingNumber::SkipToEnd);
}

void CountingNumber::SkipToEnd() {
  counting_.Stop();
  Show(data_);
}

void CountingNumber::OnDataChanged() {
  const bool hasNewTarget = std::exchange(target_, data_) != data_;
  if (!shown_ || !IsActiveAndEnabled()) return SkipToEnd();
  // The same datum again must not restart a running count.
  if (!hasNewTarget) return;

  counting_.Stop();
  const auto step = [this, from = static_cast<double>(*shown_)](float t) {
    // The last step takes the integer itself, because a double can't hold every int64_t above 2^53
    // exactly.
    Show(t < 1 ? std::llround(std::lerp(from, static_cast<double>(target_), double{t})) : target_);
  };
  counting_ = Start(TinyTween::Tween(duration_, step, TinyTween::EaseOut));
}

void CountingNumber::OnDisabled() {
  // A count that is cut short ends on its datum, so the label doesn't keep a number from halfway.
  if (shown_ && label_) SkipToEnd();
}

void CountingNumber::Show(int64_t number) {
  // An empty shown_ equals no number, so even a first 0 is written. Steps that round to the number
  // already shown don't touch the label.
  if (std::exchange(shown_, number) == number) return;
  if (!label_) label_ = GetComponent<Label>();
  ShowNumber(*label_, *shown_);
}

}  // namespace game
