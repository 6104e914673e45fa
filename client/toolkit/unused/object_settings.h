#pragma once

#include "client/toolkit/profabs/profab_setting.h"
#include "engine/canvas/rect_transform.h"
#include "schemas/client/profab_settings.pb.h"

namespace game {

/// Shows or hides its object.
class SceneObjectProfabSetting final : public ProfabSettingBase<client::SceneObjectProfabSettingData> {
 public:
  void SetActive(bool active) { Owner().SetActive(active); }

 private:
  void CaptureDefault() override { defaultActive_ = Owner().IsActiveSelf(); }
  void Apply(const client::SceneObjectProfabSettingData& data) override { SetActive(data.sactive()); }
  void ApplyDefault() override { SetActive(defaultActive_); }

  bool defaultActive_ = false;
};

/// Stretches its object's rectangle over the parent, or pins it, without a size, to one of the parent's nine points.
class RectTransformProfabSetting final : public ProfabSettingBase<client::RectTransformProfabSettingData> {
 private:
  struct Placement {
    Vector2 Pivot{0};
    Vector2 AnchorMin{0};
    Vector2 AnchorMax{0};
    Vector2 OffsetMin{0};
    Vector2 OffsetMax{0};
  };

  void CaptureDefault() override;
  void Apply(const client::RectTransformProfabSettingData& data) override;
  void ApplyDefault() override { Place(default_); }
  void Place(const Placement& placement);

  Placement default_;
};

}  // namespace game
