#include "client/menus/unit/turntable_input.h"

#include <algorithm>
#include <cmath>

#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/input/event_system.h"
#include "engine/math/vectors.h"
#include "engine/scene/transform.h"

namespace game {

void TurntableInput::Describe(Fields& fields) {
  fields.Add("inputSensitivivity", inputSensitivivity_);
  fields.Add("idleRotationSpeed", idleRotationSpeed_);
  fields.Add("acceleration", acceleration_);
  fields.Add("damping", damping_);
}

void TurntableInput::OnFrame() {
  const float seconds = Time().UnscaledDeltaTime();
  const Input& input = Input::Current();
  const float position = input.PrimaryPosition().x;
  const bool isPressed = input.WasPrimaryPressed();
  if (isPressed) isHeld_ = !EventSystem::Current().FindObjectAt(input.PrimaryPosition());
  isHeld_ = isHeld_ && input.IsPrimaryHeld();

  float target = idleRotationSpeed_;
  if (isHeld_) {
    const float way = isPressed ? 0 : position - previousInputPosition_;
    const float turn = way / static_cast<float>(App::Current().GetScreen().Size().x) * inputSensitivivity_;
    target = seconds > 0 ? -turn / seconds : currentRotationSpeed_;
  }
  previousInputPosition_ = position;
  const float ease = std::clamp((isHeld_ ? acceleration_ : damping_) * seconds, 0.0f, 1.0f);
  currentRotationSpeed_ = std::lerp(currentRotationSpeed_, target, ease);
  const float degrees = currentRotationSpeed_ * seconds;
  if (degrees == 0) return;
  Transform& transform = GetTransform();
  transform.SetLocalRotation(transform.LocalRotation() * glm::angleAxis(glm::radians(degrees), WORLD_UP));
}

}  // namespace game
