#pragma once

#include <vector>

#include "engine/input/event_handlers.h"
#include "engine/input/input.h"
#include "engine/input/velocity_tracker.h"

namespace game {

/// Turns what one finger, or the mouse, does into events. Only `EventSystem` uses it.
class Pointer {
 public:
  Pointer(int id, Vector2 position);

  int Id() const { return event_.PointerId; }
  /// What it would click if it lifted now. Null if nothing.
  SceneObject* ClickTarget() const { return clickTarget_.Get(); }

  /// Sends "exit" and "enter" for what is under that position in this frame.
  void MoveTo(Vector2 position);
  /// Sends "exit" to all that it is over.
  void Leave() { SetHit(nullptr); }
  void Rescale(Vector2 scale);

  void Press(PointerButton button);
  void ForgoClick() { clickTarget_ = nullptr; }
  /// In each frame after the press. The threshold is in the screen's pixels.
  void Hold(float dragThreshold);
  void Release(float dragThreshold);
  void Cancel();
  void Scroll(Vector2 delta);

 private:
  template <class Handler>
  void Send(SceneObject* object, void (Handler::*method)(PointerEventData&));
  void SetHit(SceneObject* hit);
  void Drag(float threshold);
  SceneObject* ChooseDragged() const;
  void BeginDrag(SceneObject* dragged, float threshold);
  void EndPress();
  void EndDrag();

  PointerEventData event_;
  std::vector<Ref<SceneObject>> formerHovered_;
  Ref<SceneObject> pressed_;
  Ref<SceneObject> clickTarget_;
  VelocityTracker tracker_;
};

}  // namespace game
