#include "client/platform/settings/settings_slider.h"

#include <algorithm>
#include <stdexcept>

#include "base/scope_exit.h"
#include "client/platform/settings/battery_saving_setting.h"
#include "client/platform/settings/game_settings.h"
#include "client/platform/settings/quality_settings.h"
#include "engine/app/app.h"
#include "engine/scene/scene_graph.h"
#include "engine/widgets/slider.h"

namespace game {

void Codec<SettingsSlider::SettingName>::Read(const YamlNode& node, SettingsSlider::SettingName& name,
                                              AssetReader& reader) {
  Codec<std::string>::Read(node, name.TypeName, reader);
  if (!GameSettings::Exists(name.TypeName)) node.Fail("there is no setting '" + name.TypeName + "'");
}

void SettingsSlider::Describe(Fields& fields) {
  fields.Add("setting", setting_);
  fields.Add("applyOnChange", applyOnChange_);
  fields.Add("inverse", inverse_);
}

GameSettingBase& SettingsSlider::Setting() const {
  GameSettingBase* setting = GameSettings::Find(setting_.TypeName);
  if (!setting) throw std::logic_error("[SettingsSlider] It names no setting.");
  return *setting;
}

void SettingsSlider::OnStart() {
  slider_ = GetComponent<Slider>();
  slider_->SetWholeNumbers(true);
  slider_->SetMax(static_cast<float>(Setting().MaximumSteps()));
  ShowStep();
  slider_->ValueChanged.Subscribe<&SettingsSlider::OnValueChanged>(this);
  // The system may have started or stopped saving power meanwhile, which moves the quality settings.
  App::Current().PauseChanged.Subscribe(this, [this](bool isPaused) {
    if (!isPaused) ShowStep();
  });
}

void SettingsSlider::OnValueChanged(float value) {
  if (isShowingStep_) return;
  ChooseStep(Mirror(RoundToInt(value)));
  ShowAllSteps();
}

void SettingsSlider::ChooseStep(int step) {
  Setting().SetCurrentStep(step);
  if (applyOnChange_) Setting().Apply();
}

void SettingsSlider::ResetToDefault() {
  Setting().SetUseDefaultSetting(true);
  if (applyOnChange_) Setting().Apply();
}

void SettingsSlider::ShowStep() {
  if (!slider_) return;
  isShowingStep_ = true;
  const ScopeExit done([this] { isShowingStep_ = false; });
  slider_->SetValue(static_cast<float>(Mirror(Setting().CurrentStep())));
}

void SettingsSlider::ShowAllSteps() {
  for (const Ref<SettingsSlider>& slider : CurrentScene().FindComponents<SettingsSlider>()) {
    if (slider) slider->ShowStep();
  }
}

int SettingsSlider::Mirror(int step) const { return inverse_ ? Setting().MaximumSteps() - step : step; }

void QualitySettingsSlider::ChooseStep(int step) {
  SettingsSlider::ChooseStep(step);
  if (auto* quality = dynamic_cast<QualitySetting*>(&Setting())) quality->ApplyQuality(step);
}

void QualitySettingsSlider::ResetToDefault() {
  SettingsSlider::ResetToDefault();
  for (IQualitySetting* setting : GameSettings::GetAll<IQualitySetting>()) {
    setting->SetUseDefaultSetting(true);
    setting->Apply();
  }
}

void ResetToDefaultQuality::Reset() {
  const SceneObject& group = Owner().Parent() ? *Owner().Parent() : Owner();
  auto sliders = group.GetComponentsInChildren<SettingsSlider>();
  // The end of battery saving brings back the steps that the player had before, so it comes first.
  std::ranges::stable_partition(sliders, [](const Ref<SettingsSlider>& slider) {
    return dynamic_cast<const BatterySavingSetting*>(&slider->Setting()) != nullptr;
  });
  for (const Ref<SettingsSlider>& slider : sliders) slider->ResetToDefault();
  SettingsSlider::ShowAllSteps();
}

}  // namespace game
