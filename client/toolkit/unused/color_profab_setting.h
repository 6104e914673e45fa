#pragma once

#include "client/toolkit/profabs/profab_setting.h"
#include "engine/math/color.h"
#include "schemas/client/profab_settings.pb.h"

namespace game {

/// Sets the colour of the graphic on its object, or else of an `IColorizable` there.
class ColorProfabSetting final : public ProfabSettingBase<client::ColorProfabSettingData> {
 public:
  void SetColor(Color color);

 private:
  void CaptureDefault() override;
  void Apply(const client::ColorProfabSettingData& data) override;
  void ApplyDefault() override { SetColor(defaultColor_); }

  Color defaultColor_ = WHITE;
};

}  // namespace game
