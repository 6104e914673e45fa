#include "client/developer/studio/combat_stat_row.h"

#include "client/toolkit/profabs/profab_holder.h"
#include "client/toolkit/profabs/text_settings.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"
#include "engine/text/label.h"

namespace game {

void CombatStatRow::Describe(Fields& fields) {
  fields.Add("labelProfab", labelProfab_);
  fields.Add("valueText", valueText_);
  fields.Add("nextLevelValueText", nextLevelValueText_);
}

void CombatStatRow::SetData(const std::string& statTerm, const std::string& value, const std::string& nextLevelValue,
                            bool localiseValues) {
  if (const Ref<TextProfabSetting> name = labelProfab_->Get<TextProfabSetting>()) {
    client::TextProfabSettingData data;
    data.set_stext(statTerm);
    name->SetData(data);
  }
  const auto show = [&](Label& label, const std::string& text) {
    const Ref<DynamicLocalize> term = localiseValues ? label.GetComponent<DynamicLocalize>() : nullptr;
    if (!term) return label.SetText(text);
    term->SetTerm(text);
    term->Localize();  // also for the same term, whose text got a "+" the last time
  };
  show(*valueText_, value);
  if (nextLevelValue.empty()) return nextLevelValueText_->SetText("");
  show(*nextLevelValueText_, nextLevelValue);
  nextLevelValueText_->SetText("+" + nextLevelValueText_->Text());
}

}  // namespace game
