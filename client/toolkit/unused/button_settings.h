#pragma once

#include <string>

#include "client/toolkit/profabs/profab_setting.h"
#include "schemas/client/profab_settings.pb.h"

namespace game {

/// Sets the duration of the `ButtonDisabler` on its object.
class ButtonDisablerProfabSetting final : public ProfabSettingBase<client::ButtonDisablerProfabSettingData> {
 private:
  void CaptureDefault() override;
  void Apply(const client::ButtonDisablerProfabSettingData& data) override;
  void ApplyDefault() override;

  float defaultDisabledDuration_ = 0;
};

/// Sets the event of the `ButtonEventSender` on its object. Without data, the sender keeps the event that it has.
class ButtonEventSenderProfabSetting final : public ProfabSettingBase<client::ButtonEventSenderProfabSettingData> {
 private:
  void Apply(const client::ButtonEventSenderProfabSettingData& data) override;
  void ApplyDefault() override {}
};

/// Sets the text of the `Tooltip` on its object. An empty term disables the tooltip for good.
class TooltipProfabSetting final : public ProfabSettingBase<client::TooltipProfabSettingData> {
 public:
  void CheckData(const YamlNode& fields, AssetReader& reader) const override;

 private:
  void CaptureDefault() override { defaultTooltipTerm_ = TextTerm(); }
  void Apply(const client::TooltipProfabSettingData& data) override;
  void ApplyDefault() override { TextTerm() = defaultTooltipTerm_; }
  std::string& TextTerm() const;

  std::string defaultTooltipTerm_;
};

}  // namespace game
