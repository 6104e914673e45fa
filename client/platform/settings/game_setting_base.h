#pragma once

#include <string>
#include <utility>
#include <vector>

namespace game {

/// A setting that the player chooses in steps, from 0 to a maximum. It keeps no value itself: the chosen step and the
/// device's default are in the device's settings.
class GameSettingBase {
 public:
  GameSettingBase(const GameSettingBase&) = delete;
  GameSettingBase& operator=(const GameSettingBase&) = delete;
  virtual ~GameSettingBase() = default;

  /// The name of its class.
  const std::string& TypeName() const { return typeName_; }

  const std::string& AnalyticsKey() const { return analyticsKey_; }
  const std::string& AnalyticsValue() const { return analyticsValues_[static_cast<size_t>(CurrentStep())]; }

  int MaximumSteps() const { return static_cast<int>(analyticsValues_.size()) - 1; }

  /// The chosen step, or else the default. Never outside the range of steps, whatever is stored.
  int CurrentStep() const;
  /// Doesn't apply it. After choosing the default's step, the setting follows the default again.
  void SetCurrentStep(int step);

  /// The highest step, unless another was stored for this device.
  int DefaultSetting() const;
  void SetDefaultSetting(int step);

  /// Whether no step was chosen.
  bool UseDefaultSetting() const;
  /// True forgets the chosen step, and false does nothing.
  void SetUseDefaultSetting(bool usesDefault);

  void Apply() { ApplySetting(CurrentStep()); }

 protected:
  /// The name of the class is the key of the chosen step. There is one analytics value for each step.
  GameSettingBase(std::string typeName, std::string analyticsKey, std::vector<std::string> analyticsValues)
      : typeName_(std::move(typeName)),
        analyticsKey_(std::move(analyticsKey)),
        analyticsValues_(std::move(analyticsValues)) {}

 private:
  virtual void ApplySetting(int step) = 0;
  /// After the player's step was stored or forgotten.
  virtual void OnStepChosen() {}

  std::string DefaultKey() const { return typeName_ + "_default"; }
  int ReadStep(const std::string& key, int fallback) const;

  std::string typeName_;
  std::string analyticsKey_;
  std::vector<std::string> analyticsValues_;
};

}  // namespace game
