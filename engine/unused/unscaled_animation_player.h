#pragma once

#include "engine/animation/clip_player.h"

namespace game {

/// Plays the `ClipPlayer` of its object on unscaled time, so that it keeps moving while the game is paused. It sets the
/// times of the states itself, so their speeds, fades and events have no effect.
class UnscaledAnimationPlayer final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  void RestartAnimation();

 private:
  void OnEnabled() override { Start(Run()); }
  void OnDisabled() override { StopAllRoutines(); }

  Routine Run();
};

}  // namespace game
