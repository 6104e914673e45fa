/*
 * Takes an index from a call or from an animated float, checks its range, and passes it to
 * ShowGradient, which records it and sets the preset on the label.
 */
#include "client/toolkit/text/text_gradient_switcher.h"

#include "base/log.h"
#include "engine/assets/codecs.h"
#include "engine/text/label.h"

namespace game {

void TextGradientSwitcher::Describe(Fields& fields) {
  fields.Add("textGradients", textGradients_);
  fields.Add("animatedIndexEnabled", animatedIndexEnabled_);
  fields.Add("animatedGradientIndex", animatedGradientIndex_);
  fields.Add("text", text_);
  fields.Add("SetGradientIndex", &TextGradientSwitcher::SetGradientIndex);
}

void TextGradientSwitcher::OnFieldsAnimated() {
  const float index = animatedGradientIndex_;
  // The float is compared before it is truncated, so 1.9 shows gradient 1, while -0.5 is ignored
  // instead of becoming 0.
  if (animatedIndexEnabled_ && index >= 0 && index < static_cast<float>(textGradients_.size())) {
    ShowGradient(static_cast<int>(index));
  }
}

void TextGradientSwitcher::SetGradientIndex(int index) {
  if (index < 0 || index >= std::ssize(textGradients_)) {
    return Log::Warning("[TextGradientSwitcher] index {} out of bounds, so can't set text gradient.", index);
  }
  // The animated field follows, so that OnFieldsAnimated shows the same gradient if the clip
  // leaves this field alone.
  animatedGradientIndex_ = static_cast<float>(index);
  ShowGradient(index);
}

void TextGradientSwitcher::OnCreated() {
  if (!textGradients_.empty()) ShowGradient(gradientIndex_);
}

void TextGradientSwitcher::ShowGradient(int index) {
  gradientIndex_ = index;
  if (!text_) text_ = GetComponent<Label>();
  text_->SetGradientPreset(textGradients_[static_cast<size_t>(index)]);
}

}  // namespace game
