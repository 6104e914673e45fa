#pragma once

#include <vector>

#include "engine/device/device_facts.h"
#include "engine/scene/scene_component.h"

namespace game {

class PlatformNames;
class ProfabHolder;

constexpr const char* EnumNames(Platform) { return "Desktop Android Ios"; }

///     HideOnPlatform: {platforms: [Desktop, Ios]}
class HideOnPlatform final : public SceneComponent {
 public:
  /// While it is set, nothing is hidden. For developers.
  static bool& Override();

  void Describe(Fields& fields) override;

 private:
  void OnEnabled() override;

  std::vector<Platform> platforms_;
};

/// Writes the name of the device's family into the text setting "label" of a profab.
///
///     SetSameDeviceFamilyLocalizeVars: {deviceFamilyProfabHolder: Button, platformNames: platform_names.yaml}
class SetSameDeviceFamilyLocalizeVars final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override;

  Ref<ProfabHolder> deviceFamilyProfabHolder_;
  Ref<PlatformNames> platformNames_;
};

}  // namespace game
