#include "client/platform/settings/quality_settings.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <utility>

#include "client/content/resource_manager_service.h"
#include "client/platform/current_device.h"
#include "client/platform/settings/game_settings.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/screen_utils.h"
#include "engine/math/scalars.h"
#include "engine/models/live_shadows.h"
#include "engine/models/model_quality.h"

namespace game {

void IQualitySetting::ApplyProfile(const core::QualityProfile& profile, bool setAsDefault) {
  const int step = std::clamp(GetStep(profile), 0, MaximumSteps());
  if (setAsDefault) return SetDefaultSetting(step);
  SetCurrentStep(step);
  Apply();
}

void IQualitySetting::OnStepChosen() { DeviceSettings().Delete(RENDER_SCALING_INDEX_PREFS_KEY); }

void QualitySetting::SetQualityProfiles(std::vector<core::QualityProfile> profiles,
                                        const core::QualityProfile& ofDevice) {
  const auto getDifference = [&](const core::QualityProfile& profile) {
    int steps = 0;
    for (const IQualitySetting* setting : GameSettings::GetAll<IQualitySetting>()) {
      steps += std::abs(setting->GetStep(profile) - setting->GetStep(ofDevice));
    }
    return steps;
  };
  profiles_ = std::move(profiles);
  const auto own = std::ranges::min_element(profiles_, {}, getDifference);
  if (own == profiles_.end()) return;
  *own = ofDevice;
  SetDefaultSetting(static_cast<int>(own - profiles_.begin()));
}

void QualitySetting::ApplyQuality(int step) {
  if (step < 0 || step >= std::ssize(profiles_)) return;
  for (IQualitySetting* setting : GameSettings::GetAll<IQualitySetting>()) {
    setting->ApplyProfile(profiles_[static_cast<size_t>(step)], false);
  }
}

void DpiSetting::ApplySetting(int step) {
  const PixelSize native = CurrentScreen().NativeSize();
  if (step == MaximumSteps()) return ScreenUtils::SetResolution(native.x, native.y);
  if (App::Current().GetDevice().Facts().Platform != Platform::Desktop) {
    return ScreenUtils::SetDpi(GetTargetDpi(step, static_cast<float>(ScreenUtils::Width()) / ScreenUtils::Dpi()));
  }
  // A monitor is coarser than even the lowest step, so a window loses as much as the screen of a small phone would.
  const Vector2 size = Vector2(native) * (static_cast<float>(GetTargetDpi(step, 0)) / ScreenUtils::DEFAULT_DPI);
  ScreenUtils::SetResolution(RoundToInt(size.x), RoundToInt(size.y));
}

int DpiSetting::GetTargetDpi(int step, float widthInInches) const {
  constexpr float SMALL_PHONE_INCHES = 3.48f;
  constexpr float LARGE_TABLET_INCHES = 7.76f;
  const int highest = MaximumSteps() - 1;
  const float reduction = static_cast<float>(highest - step) / static_cast<float>(highest);
  const float largeness = (widthInInches - SMALL_PHONE_INCHES) / (LARGE_TABLET_INCHES - SMALL_PHONE_INCHES);
  return RoundToInt(
      Lerp(Lerp(300.f, 220.f, reduction), Lerp(220.f, 120.f, reduction), std::clamp(largeness, 0.f, 1.f)));
}

void FrameRateSetting::ApplySetting(int step) {
  constexpr int FRAME_RATES[] = {20, 30, 60};
  CurrentScreen().SetTargetFrameRate(FRAME_RATES[step]);
}

int FrameRateSetting::GetStep(const core::QualityProfile& profile) const {
  return profile.framerate() == core::FpsLow ? 0 : profile.framerate() == core::FpsHigh ? 2 : 1;
}

void ModelQualitySetting::ApplySetting(int step) {
  App::Current().Global<AssetPreferences>().ModelQuality = step;
  ModelQuality::Current().AllowsFineDetail = step > 0;
}

void ShaderQualitySetting::ApplySetting(int step) {
  constexpr PropertyId KEYWORDS[] = {"EXTREME_LOW_QUALITY", "LOW_QUALITY", "MEDIUM_QUALITY", "HIGH_QUALITY",
                                     "MAXIMUM_QUALITY"};
  for (int i = 0; i <= MaximumSteps(); ++i) Graphics::Current().Globals().SetKeyword(KEYWORDS[i], i == step);
}

void ShadowSetting::ApplySetting(int step) {
  ShadowQuality& quality = ShadowQuality::Current();
  quality.IsOn = step > 0;
  quality.Resolution = step == 1 ? 1024 : 2048;
}

int ShadowSetting::GetStep(const core::QualityProfile& profile) const {
  return profile.shadowquality() == core::ShadowOff ? 0 : profile.shadowquality() == core::ShadowMedium ? 1 : 2;
}

}  // namespace game
