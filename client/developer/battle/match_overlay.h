#pragma once

#include "client/flow/screen_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

class GameModel;

/// The base of what shows testers the simulation behind the battle that they see. While it is enabled it reads each
/// displayed frame's state once, and draws it after the battle's camera.
class MatchOverlay : public SceneComponent, public IDataInteractor {
 protected:
  /// Drops what was read in the last frame.
  virtual void Clear() = 0;
  /// The simulation waits meanwhile. Not called while there is no battle.
  virtual void ReadMatch(GameModel& model) = 0;
  /// With the camera's view. What it draws is in one batch.
  virtual void Draw() = 0;

  void OnEnabled() override;
  void OnDisabled() override;
  /// Late, when the camera has moved.
  void OnLateFrame() override;
};

}  // namespace game
