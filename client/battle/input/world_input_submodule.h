#pragma once

#include <optional>

#include "engine/core/object.h"
#include "engine/input/event_handlers.h"
#include "engine/math/vectors.h"

namespace game {

class GameFacade;

/// One use of touches on the battlefield. It claims a tap or a drag by marking the event as used.
class IWorldInputModule : public Object {
 public:
  /// A press and a release without a drag.
  virtual void TapInput(PointerEventData&) {}
  virtual void StartDragInput(PointerEventData&) {}
  // These two come only for a drag that it has claimed. The end may be cancelled.
  virtual void UpdateDragInput(PointerEventData&) {}
  virtual void StopDragInput(PointerEventData&) {}
  /// In each frame, for what changes while the fingers rest.
  virtual void OnFrame() {}
  /// Called when it is removed.
  virtual void Dispose() {}
};

/// False once the match has been disposed, which may be before its HUD goes.
bool IsMatchRunning(const Ref<GameFacade>& game);

/// The point of the ground that the main camera sees at a point of the screen. None for the sky, or without a camera.
std::optional<Vector3> GetGroundPoint(Vector2 screenPoint);

}  // namespace game
