/*
 * Turns drags into camera rotation and zoom. It stores the last position of each finger from its
 * start to its stop, and the number of stored fingers picks the gesture. With three or more the
 * camera rests, but the positions are still tracked.
 */
#include "client/battle/input/camera_input_module.h"

#include "client/battle/scene/game_camera.h"
#include "engine/graphics/screen_utils.h"

namespace game {

CameraInputModule::CameraInputModule(GameCamera& gameCamera) : gameCamera_(&gameCamera) {}

void CameraInputModule::StartDragInput(PointerEventData& event) {
  event.Use();
  inputPositions_[event.PointerId] = event.Position;
}

void CameraInputModule::UpdateDragInput(PointerEventData& event) {
  const auto width = static_cast<float>(ScreenUtils::Width());
  if (!gameCamera_ || width <= 0) return;

  // Throws if the finger's drag wasn't started here.
  Vector2& position = inputPositions_.at(event.PointerId);
  if (inputPositions_.size() == 1) {
    gameCamera_->SetRotation(event.Delta.x / width);
  } else if (inputPositions_.size() == 2) {
    const Vector2 other = GetOtherInputPosition(event.PointerId);
    // `position` still holds the previous place. On a screen 1000 pixels wide, fingers that spread
    // from 300 to 400 pixels apart give 0.1.
    gameCamera_->SetZoom((glm::distance(event.Position, other) - glm::distance(position, other)) / width);
  }
  position = event.Position;
}

Vector2 CameraInputModule::GetOtherInputPosition(int pointerID) const {
  for (const auto& [id, position] : inputPositions_) {
    if (id != pointerID) return position;
  }
  return Vector2(0);
}

}  // namespace game
