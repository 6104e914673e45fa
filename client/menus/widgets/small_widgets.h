#pragma once

#include <string>
#include <vector>

#include "engine/device/device_facts.h"
#include "engine/scene/scene_component.h"

namespace game {

class DynamicLocalize;
class PlatformNames;
class ProfabHolder;

constexpr const char* EnumNames(Platform) { return "Desktop Android Ios"; }

/// Shows the next tip each time that it is enabled. Their terms are "Tips/tip_generic_0" and so on, without gaps.
///
///     TipDisplay: {}    # or {target: Label}
class TipDisplay final : public SceneComponent {
 public:
  static constexpr char TIP_COUNTER_KEY[] = "tipcounter";

  void Describe(Fields& fields) override;
  void DisplayNextTip();

 private:
  void OnEnabled() override { DisplayNextTip(); }

  Ref<DynamicLocalize> target_;
};

///     OpenUrl: {Url: "https://example.org", Type: Manual}    # a button calls DoOpenUrl
class OpenUrl final : public SceneComponent {
 public:
  enum class OpenUrlType { Manual, OnStart, OnDestroy };
  friend constexpr const char* EnumNames(OpenUrlType) { return "Manual OnStart OnDestroy"; }

  void Describe(Fields& fields) override;
  void DoOpenUrl();

 private:
  void OnStart() override;
  void OnDestroyed() override;

  OpenUrlType type_ = OpenUrlType::Manual;
  std::string url_;
};

/// Activates and deactivates another object together with its own.
///
///     LinkIsActive: {target: Shadow}
class LinkIsActive final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;
  void UpdateTarget();

 private:
  void OnCreated() override { UpdateTarget(); }
  void OnEnabled() override { UpdateTarget(); }
  void OnDisabled() override { UpdateTarget(); }

  Ref<SceneObject> target_;
};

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

/// Plays nothing, and warns of templates that still have it.
class PlaySoundEffectOnStart final : public SceneComponent {
 private:
  void OnCreated() override;
};

}  // namespace game
