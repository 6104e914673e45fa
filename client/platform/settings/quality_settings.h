// The settings for graphics. Higher steps look better and cost more.
#pragma once

#include <string_view>
#include <vector>

#include "client/platform/settings/game_setting_base.h"
#include "engine/core/signal.h"
#include "schemas/quality_profiles.pb.h"

namespace game {

/// The device's settings keep the resolution that a battle has found to be fast enough under this key.
inline constexpr std::string_view RENDER_SCALING_INDEX_PREFS_KEY = "RenderScalingIndex";

/// A setting that takes its step from one field of a profile.
class IQualitySetting : public GameSettingBase {
 public:
  /// Either makes the profile's step the device's default, or chooses and applies it.
  void ApplyProfile(const core::QualityProfile& profile, bool setAsDefault);

 protected:
  using GameSettingBase::GameSettingBase;

 private:
  friend class QualitySetting;

  virtual int GetStep(const core::QualityProfile& profile) const = 0;
  /// Battles find their resolution anew, or the sharpest one that the player can choose would go on looking coarse.
  void OnStepChosen() override;
};

/// The overall quality, which only moves the other settings.
class QualitySetting final : public GameSettingBase {
 public:
  QualitySetting() : GameSettingBase("QualitySetting", "overall_quality", {"low", "medium", "high"}) {}

  /// One for each step. The device's own profile replaces the one that is most like it, and makes that step the
  /// default: a device that starts without shadows would otherwise call that "high", and have them at "medium".
  void SetQualityProfiles(std::vector<core::QualityProfile> profiles, const core::QualityProfile& ofDevice);
  /// Applies that step's profile to all quality settings. Does nothing if it has none.
  void ApplyQuality(int step);

 private:
  void ApplySetting(int) override {}

  std::vector<core::QualityProfile> profiles_;
};

/// The resolution of the whole screen, with its own at the highest step.
class DpiSetting final : public IQualitySetting {
 public:
  DpiSetting() : IQualitySetting("DpiSetting", "dpi_quality", {"poor", "low", "medium", "high", "ultra"}) {}

 private:
  void ApplySetting(int step) override;
  int GetStep(const core::QualityProfile& profile) const override { return MaximumSteps() - profile.dpi(); }
  /// For a step below the highest. Large screens are held further away, and need fewer pixels for each inch.
  int GetTargetDpi(int step, float widthInInches) const;
};

/// 20, 30 or 60 frames a second.
class FrameRateSetting final : public IQualitySetting {
 public:
  FrameRateSetting() : IQualitySetting("FrameRateSetting", "framerate_quality", {"medium", "high", "ultra"}) {}

 private:
  void ApplySetting(int step) override;
  int GetStep(const core::QualityProfile& profile) const override;
};

/// Chooses the level of detail of the assets that are loaded from now on, and whether models may use their fine mesh.
class ModelQualitySetting final : public IQualitySetting {
 public:
  ModelQualitySetting() : IQualitySetting("ModelQualitySetting", "model_quality", {"low", "high"}) {}

 private:
  void ApplySetting(int step) override;
  int GetStep(const core::QualityProfile& profile) const override { return profile.modelquality() != core::LodLow; }
};

class PostEffectsSetting final : public IQualitySetting {
 public:
  PostEffectsSetting() : IQualitySetting("PostEffectsSetting", "post_effects", {"off", "on"}) {}

  bool PostEffectsEnabled() const { return CurrentStep() != 0; }

  /// Whenever it is applied, also with the same step.
  Signal<> QualityChanged;

 private:
  void ApplySetting(int) override { QualityChanged.Raise(); }
  int GetStep(const core::QualityProfile& profile) const override {
    return profile.posteffects() == core::PostEffectsOn;
  }
};

/// Switches on one global keyword of the shaders: EXTREME_LOW_QUALITY, LOW_QUALITY, MEDIUM_QUALITY, HIGH_QUALITY or
/// MAXIMUM_QUALITY.
class ShaderQualitySetting final : public IQualitySetting {
 public:
  ShaderQualitySetting()
      : IQualitySetting("ShaderQualitySetting", "shader_quality", {"poor", "low", "medium", "high", "ultra"}) {}

 private:
  void ApplySetting(int step) override;
  int GetStep(const core::QualityProfile& profile) const override { return MaximumSteps() - profile.shaderquality(); }
};

/// For `LiveShadows`: none, a small shadow map, or a large one.
class ShadowSetting final : public IQualitySetting {
 public:
  ShadowSetting() : IQualitySetting("ShadowSetting", "shadow_quality", {"off", "medium", "high"}) {}

 private:
  void ApplySetting(int step) override;
  int GetStep(const core::QualityProfile& profile) const override;
};

}  // namespace game
