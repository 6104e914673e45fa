// Beside a unit's `ClipPlayer`. Only clips that differ from the defaults need an entry.
//
//     AnimationInitializer:
//       settings:
//       - {identifier: move, speed: 1.4}
//       - {identifier: shoot, alternativeAnimation: shoot_high, fadeTime: 0.05}
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/scene_component.h"

namespace game {

class ClipPlayer;

namespace core {
class AnimationData;
}

/// How the clips of a graphic are played for the simulation's animations of the same names.
class AnimationInitializer final : public SceneComponent {
 public:
  struct AnimationSettings {
    void Describe(Fields& fields);

    std::string Identifier;
    /// A second clip, which is blended in as far as the simulation says, as for a shot upwards.
    std::string AlternativeAnimation = {};
    float Speed = 1;
    float FadeTime = 0.15f;
  };

  void Describe(Fields& fields) override;

  const std::vector<AnimationSettings>& Settings() const { return settings_; }
  /// Null if there are none.
  const AnimationSettings* GetAnimationSettings(std::string_view id) const;
  bool HasSettings(std::string_view id) const { return GetAnimationSettings(id) != nullptr; }
  void ClearSettings() { settings_.clear(); }
  /// Adds the default settings for each clip that no entry names. It runs when the component is created.
  void AutoInit();
  /// The animation, with the duration that it has at its clip's speed.
  core::AnimationData Modify(core::AnimationData data) const;

 private:
  void OnCreated() override { AutoInit(); }
  void OnEnabled() override;

  Ref<ClipPlayer> animationPlayer_;
  std::vector<AnimationSettings> settings_;
};

}  // namespace game
