/*
 * Writes text, size and visibility to the label, and sends the text through the `DynamicLocalize`
 * beside it if there is one. The base class runs `CaptureDefault` before the first `Apply` or
 * `ApplyDefault`, so both can rely on the stored defaults.
 */
#include "client/toolkit/profabs/text_settings.h"

#include "base/yaml.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/asset_reader.h"
#include "engine/text/label.h"

namespace game {

void TextProfabSetting::CheckData(const YamlNode& fields, AssetReader& reader) const {
  // Without a binder the text is shown as it is, so there is no term to check.
  const YamlNode* text = fields.Find("sText");
  if (text && GetComponent<DynamicLocalize>()) reader.ReadTerm(*text);
}

void TextProfabSetting::SetText(const std::string& text, bool skipLocalization) {
  const Ref<DynamicLocalize> binder = GetComponent<DynamicLocalize>();
  // While it is enabled, the binder shows its own term again at the first activation and in each new language.
  if (binder) binder->SetEnabled(!skipLocalization);
  if (!binder || skipLocalization) return GetComponent<Label>()->SetText(text);
  // An unchanged term is localized again, since the label may still show raw text from a call that
  // skipped localization.
  binder->GetTerm() == text ? binder->Localize() : binder->SetTerm(text);
}

void TextProfabSetting::SetText(const LocalizedString& text) {
  const Ref<DynamicLocalize> binder = GetComponent<DynamicLocalize>();
  if (!binder) return;
  binder->SetLocalizedString(text);
  // Raw text has turned the binder off; the other overload turns it on again.
  if (!binder->IsEnabled()) SetText(text.Term, false);
}

void TextProfabSetting::SetFontSize(float size) { GetComponent<Label>()->SetFontSize(size); }

void TextProfabSetting::SetDisabled(bool disabled) { GetComponent<Label>()->SetEnabled(!disabled); }

void TextProfabSetting::CaptureDefault() {
  const Ref<Label> label = GetComponent<Label>();
  const Ref<DynamicLocalize> binder = GetComponent<DynamicLocalize>();
  // With a binder the term is kept, not the shown text, because `ApplyDefault` hands it back to
  // `SetText` as a term.
  defaultText_ = binder ? binder->GetTerm() : label->Text();
  defaultSize_ = label->FontSize();
  defaultDisabled_ = !label->IsEnabled();
}

void TextProfabSetting::Apply(const client::TextProfabSettingData& data) {
  SetText(data.stext(), false);
  // Zero stands for the captured size, not the current one: with a default of 24, a message with
  // 40 and then one with 0 end at 24.
  SetFontSize(data.fontsize() != 0 ? static_cast<float>(data.fontsize()) : defaultSize_);
  SetDisabled(data.disable());
}

void TextProfabSetting::ApplyDefault() {
  SetText(defaultText_, false);
  SetFontSize(defaultSize_);
  SetDisabled(defaultDisabled_);
}

}  // namespace game
