#include "client/toolkit/unused/text_settings.h"

#include <fmt/format.h>

#include <stdexcept>

#include "client/toolkit/profabs/profab_holder.h"
#include "client/toolkit/profabs/text_settings.h"
#include "engine/assets/codecs.h"
#include "engine/text/label.h"

namespace game {

namespace {

/// A label's alignments form a table: a column for each horizontal alignment, and a row for each vertical one. Three
/// more rows align by the glyphs' geometry.
TextAlignment ToTextAlignment(const client::TextAlignProfabSettingData& data) {
  const int column = data.horizontalalignment();
  const int row = data.verticalalignment();
  if (!client::HorizontalTextAlignment_IsValid(column) || !client::VerticalTextAlignment_IsValid(row)) {
    throw std::out_of_range(
        fmt::format("[TextAlignProfabSetting] Unknown alignment: horizontal {}, vertical {}", column, row));
  }
  const TextAlignment first = data.geometryaligned() ? TextAlignment::BaselineLeft : TextAlignment::TopLeft;
  return static_cast<TextAlignment>(static_cast<int>(first) + row * client::HorizontalTextAlignment_ARRAYSIZE + column);
}

}  // namespace

void TextAlignProfabSetting::CaptureDefault() { defaultAlignment_ = GetComponent<Label>()->Alignment(); }

void TextAlignProfabSetting::Apply(const client::TextAlignProfabSettingData& data) {
  GetComponent<Label>()->SetAlignment(ToTextAlignment(data));
}

void TextAlignProfabSetting::ApplyDefault() { GetComponent<Label>()->SetAlignment(defaultAlignment_); }

void UpdateProfabTextOverride::Describe(Fields& fields) {
  fields.Add("profabHolder", profabHolder_);
  fields.Add("textOverrideId", textOverrideId_);
  fields.Add("textValue", textValue_);
}

void UpdateProfabTextOverride::Execute() {
  if (!profabHolder_) return;
  if (const Ref<TextProfabSetting> setting = profabHolder_->Get<TextProfabSetting>(textOverrideId_)) {
    setting->SetText(textValue_.Key, false);
  }
}

}  // namespace game
