#pragma once

#include "engine/scene/scene_component.h"

namespace game {

class HudAimGroupUI;
class WorldMarker;

/// Shows where to drag, when the player has selected a group and hasn't aimed it for a while.
///
///     AimHelpUI:
///       aimGroupUI: Widget
///       container: Hint         # is active while the hint shows
///       selfMarker: Group
///       targetMarker: Ahead
///       showAfterTime: 2
///       distAhead: 15
class AimHelpUI final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnFrame() override;

  Ref<HudAimGroupUI> aimGroupUI_;
  Ref<SceneObject> container_;
  Ref<WorldMarker> selfMarker_;
  Ref<WorldMarker> targetMarker_;
  float showAfterTime_ = 2;
  float distAhead_ = 15;
  float timeNotAimed_ = 0;
};

}  // namespace game
