//     GameSettingsInitializer: {}     # the boot sequence calls Initialize
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/scene_component.h"

namespace game {

namespace core {
class DeviceQualityProfiles;
class QualityProfile;
}  // namespace core

/// Makes the device's profile the default of all quality settings, and then applies every setting.
class GameSettingsInitializer final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  void Initialize();

  /// The name under which overrides list this device. A computer's own model says nothing about its graphics, so it is
  /// either "Desktop" or "Software renderer".
  static std::string GetModelName();
  /// The first override with a device that contains the name, or else the default for iOS or Android.
  static const core::QualityProfile& GetProfile(const core::DeviceQualityProfiles& profiles,
                                                std::string_view modelName);
};

}  // namespace game
