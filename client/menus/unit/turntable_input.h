#pragma once

#include "engine/scene/scene_component.h"

namespace game {

/// Turns its object with the finger, which may be anywhere but on a part of the interface.
///
///     TurntableInput:
///       inputSensitivivity: 360       # degrees for the whole width of the screen
///       idleRotationSpeed: 0          # degrees a second
///       acceleration: 1               # how fast it follows the finger, and how fast it then slows down
///       damping: 1
class TurntableInput final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnFrame() override;

  float inputSensitivivity_ = 360;
  float idleRotationSpeed_ = 0;
  float acceleration_ = 1;
  float damping_ = 1;

  bool isHeld_ = false;
  float previousInputPosition_ = 0;
  float currentRotationSpeed_ = 0;
};

}  // namespace game
