/*
 * Copies values from setting data into the button disabler, event sender or tooltip on the same
 * object, which must be there.
 */
#include "client/toolkit/unused/button_settings.h"

#include <memory>

#include "base/yaml.h"
#include "client/toolkit/buttons/button_disabler.h"
#include "client/toolkit/buttons/button_event_sender.h"
#include "client/toolkit/tooltips/tooltip.h"
#include "engine/assets/asset_reader.h"

namespace game {

// Has to run before Apply, which overwrites the duration that ApplyDefault later puts back.
void ButtonDisablerProfabSetting::CaptureDefault() {
  defaultDisabledDuration_ = GetComponent<ButtonDisabler>()->DisabledDuration();
}

void ButtonDisablerProfabSetting::Apply(const client::ButtonDisablerProfabSettingData& data) {
  GetComponent<ButtonDisabler>()->SetDisabledDuration(data.disabledduration());
}

void ButtonDisablerProfabSetting::ApplyDefault() {
  GetComponent<ButtonDisabler>()->SetDisabledDuration(defaultDisabledDuration_);
}

void ButtonEventSenderProfabSetting::Apply(const client::ButtonEventSenderProfabSettingData& data) {
  GetComponent<ButtonEventSender>()->SetEventName(data.eventname());
}

void TooltipProfabSetting::CheckData(const YamlNode& fields, AssetReader& reader) const {
  // The result isn't used; the term is read only for what the reader does with it.
  if (const YamlNode* term = fields.Find("sTooltipTerm")) reader.ReadTerm(*term);
}

void TooltipProfabSetting::Apply(const client::TooltipProfabSettingData& data) {
  if (data.stooltipterm().empty()) {
    // An empty term means no tooltip, so it is disabled and its old text stays in the data.
    GetComponent<Tooltip>()->SetEnabled(false);
  } else {
    TextTerm() = data.stooltipterm();
  }
}

// Returns a reference into the tooltip's own data, so assigning to it changes the text for the
// next opening. Data is created first if there is none. Don't keep the reference, as
// SetContentData may replace what it points into.
std::string& TooltipProfabSetting::TextTerm() const {
  const Ref<Tooltip> tooltip = GetComponent<Tooltip>();
  if (!tooltip->ContentData()) tooltip->SetContentData(std::make_shared<TooltipData>());
  return tooltip->ContentData()->TooltipTextTerm.Key;
}

}  // namespace game
