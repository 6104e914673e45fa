/*
 * Picks one of three settings by the sign of the datum, then writes the number behind that
 * setting's prefix and applies its gradient. ShowNumbers does the writing, so the number follows
 * the language: 12500 with the prefix "+" reads "+12,500" in English.
 */
#include "client/toolkit/text/gain_text.h"

#include "client/toolkit/text/number_text.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/text/label.h"

namespace game {

void GainTextSettings::Describe(Fields& fields) {
  fields.Add("gradient", Gradient);
  fields.Add("prefix", Prefix);
}

void GainText::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("positiveGain", positiveGain_);
  fields.Add("noGain", noGain_);
  fields.Add("negativeGain", negativeGain_);
}

void GainText::OnDataChanged() {
  const GainTextSettings& settings = data_ < 0 ? negativeGain_ : data_ > 0 ? positiveGain_ : noGain_;
  const Ref<Label> label = GetComponent<Label>();
  // The number goes into the first "{}" of the pattern, so a prefix must not contain one itself.
  ShowNumbers(*label, settings.Prefix + "{}", {data_});
  // Set on each change, also when it is null, so that the gradient of the previous sign doesn't
  // stay.
  label->SetGradientPreset(settings.Gradient);
}

}  // namespace game
