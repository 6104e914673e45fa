#pragma once

#include <map>

#include "client/battle/input/world_input_submodule.h"

namespace game {

class GameCamera;

/// One finger turns the camera, and two pinch to zoom. It takes every drag that reaches it.
class CameraInputModule final : public IWorldInputModule {
 public:
  explicit CameraInputModule(GameCamera& gameCamera);

  void StartDragInput(PointerEventData& event) override;
  void UpdateDragInput(PointerEventData& event) override;
  void StopDragInput(PointerEventData& event) override { inputPositions_.erase(event.PointerId); }

 private:
  Vector2 GetOtherInputPosition(int pointerID) const;

  std::map<int, Vector2> inputPositions_;
  Ref<GameCamera> gameCamera_;
};

}  // namespace game
