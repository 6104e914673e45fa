#pragma once

#include "engine/scene/scene_component.h"

namespace game {

class HudAimGroupUI;
class WorldMarker;

/// Invites the player to select a group of siege engines that hasn't been aimed for a while.
///
///     SelectHelpUI: {aimGroupUI: Widget, container: Hint, selfMarker: Hint, showAfterTime: 2}
class SelectHelpUI final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnFrame() override;

  Ref<HudAimGroupUI> aimGroupUI_;
  Ref<SceneObject> container_;  // is active while the hint shows
  Ref<WorldMarker> selfMarker_;
  float showAfterTime_ = 2;
  float timeNotAimed_ = 0;
};

}  // namespace game
