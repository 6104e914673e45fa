#pragma once

#include <vector>

#include "engine/device/device_facts.h"
#include "engine/scene/scene_component.h"

namespace game {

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

}  // namespace game
