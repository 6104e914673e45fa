#pragma once

#include <string>

#include "client/toolkit/profabs/profab_setting.h"
#include "master_data/localized_string.h"
#include "schemas/client/profab_settings.pb.h"

namespace game {

/// Sets the text of the `Label` on its object, its size, and whether it is shown. If the object has a
/// `DynamicLocalize`, texts are terms.
class TextProfabSetting final : public ProfabSettingBase<client::TextProfabSettingData> {
 public:
  void CheckData(const YamlNode& fields, AssetReader& reader) const override;

  /// With `skipLocalization`, the text is shown as it is, whatever the language, and its tags count as tags.
  void SetText(const std::string& text, bool skipLocalization);
  /// Does nothing without a `DynamicLocalize`.
  void SetText(const LocalizedString& text);
  void SetFontSize(float size);
  void SetDisabled(bool disabled);

 private:
  void CaptureDefault() override;
  void Apply(const client::TextProfabSettingData& data) override;
  void ApplyDefault() override;

  std::string defaultText_;
  float defaultSize_ = 0;
  bool defaultDisabled_ = false;
};

}  // namespace game
