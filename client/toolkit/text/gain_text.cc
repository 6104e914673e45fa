#include "client/toolkit/text/gain_text.h"

#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/localization/number_format.h"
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
  if (!std::exchange(followsLanguage_, true)) App::Current().TranslationsChanged.Subscribe<&GainText::Redraw>(this);

  const GainTextSettings& settings = data_ < 0 ? negativeGain_ : data_ > 0 ? positiveGain_ : noGain_;
  const Ref<Label> label = GetComponent<Label>();
  label->SetText(settings.Prefix + FormatNumber(data_));
  label->SetGradientPreset(settings.Gradient);
}

}  // namespace game
