#pragma once

#include <optional>

#include "engine/app/services.h"
#include "schemas/quality_profiles.pb.h"

namespace game {

class EngineCallbackService;

/// Swaps all quality settings for a frugal profile while the player or the system wants to save the battery, and puts
/// the player's own steps back afterwards. It acts only when that wish changes.
class QualitySettingsService final : public Object {
 public:
  explicit QualitySettingsService(EngineCallbackService& engineCallbacks);

  /// The player's switch.
  bool BatterySavingMode() const;
  void SetBatterySavingMode(bool isOn);

  /// Nothing happens until it has the profile.
  void SetBatterySavingProfile(core::QualityProfile profile);

 private:
  bool WantsToSave() const;
  void ApplyQualitySettings();
  void StartSaving();
  void RestorePlayersSteps();

  std::optional<core::QualityProfile> batterySavingProfile_;
  bool wasInLowPowerMode_;
};

}  // namespace game
