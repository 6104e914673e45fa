/*
 * The data channel and each later input both end in `Apply`, which writes the term into the
 * holder's current instance. It isn't stored as an override, so a newly spawned instance doesn't
 * take it over.
 */
#include "client/toolkit/profabs/text_overrides.h"

#include "base/log.h"
#include "client/toolkit/profabs/profab_holder.h"
#include "client/toolkit/profabs/text_settings.h"
#include "engine/assets/codecs.h"

namespace game {

void TextProfabSettingOverrideFromData::Describe(Fields& fields) {
  fields.Add("dataKey", dataKey_);
  fields.Add("profabSettingID", ProfabSettingID);
}

void TextProfabSettingOverrideFromData::Apply(const DataChannel& data) {
  const Ref<ProfabHolder> holder = GetComponent<ProfabHolder>();
  if (!data.Has(dataKey_) || !holder) return;
  const Ref<TextProfabSetting> setting = holder->Get<TextProfabSetting>(ProfabSettingID);
  // A holder that has no instance yet ends up here too, since its `Get` then returns null.
  if (!setting) {
    return Log::Error(
        "[TextProfabSettingOverrideFromData] ProfabHolder ({0}) does not contain a 'TextProfabSetting' setting!",
        Owner().Name());
  }
  setting->SetText(data.Get(DataKey<std::string>{dataKey_}), false);
}

}  // namespace game
