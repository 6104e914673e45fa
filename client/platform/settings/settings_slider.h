//     Slider: {fill: Fill, handle: Knob}
//     SettingsSlider:                  # QualitySettingsSlider for the overall quality
//       setting: ShadowSetting         # the name of its class
//       applyOnChange: true
//       inverse: false                 # true puts the highest step at the start
//
//     ResetToDefaultQuality: {}        # a button calls Reset
#pragma once

#include <string>

#include "engine/assets/codecs.h"
#include "engine/scene/scene_component.h"

namespace game {

class GameSettingBase;
class Slider;

/// Shows and changes a setting with the `Slider` beside it.
class SettingsSlider : public SceneComponent {
 public:
  /// As a field, it makes the check of the content look the setting up.
  struct SettingName {
    std::string TypeName;
  };

  void Describe(Fields& fields) override;

  virtual void ResetToDefault();

 protected:
  GameSettingBase& Setting() const;
  virtual void ChooseStep(int step);

 private:
  friend class ResetToDefaultQuality;

  /// One setting can move others, as the overall quality and battery saving do.
  static void ShowAllSteps();

  void OnStart() override;
  void OnEnabled() override { ShowStep(); }
  void OnValueChanged(float value);
  void ShowStep();
  /// From a step to a position, and back.
  int Mirror(int step) const;

  SettingName setting_;
  bool applyOnChange_ = true;
  bool inverse_ = false;
  Ref<Slider> slider_;  // once it has started
  bool isShowingStep_ = false;
};

template <>
struct Codec<SettingsSlider::SettingName> {
  static void Read(const YamlNode& node, SettingsSlider::SettingName& name, AssetReader& reader);
};

/// For `QualitySetting`: it moves all quality settings to the profile of the chosen step.
class QualitySettingsSlider final : public SettingsSlider {
 public:
  /// They all go back to the device's profile, also those without a slider.
  void ResetToDefault() override;

 private:
  void ChooseStep(int step) override;
};

/// Resets the settings of all active sliders below its parent.
class ResetToDefaultQuality final : public SceneComponent {
 public:
  void Describe(Fields& fields) override { fields.Add("Reset", &ResetToDefaultQuality::Reset); }

  void Reset();
};

}  // namespace game
