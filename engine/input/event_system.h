#pragma once

#include <vector>

#include "engine/canvas/graphic.h"
#include "engine/input/event_handlers.h"
#include "engine/input/input.h"
#include "engine/input/pointer.h"

namespace game {

/// Sends an `App`'s input to the objects on its canvases, before their `OnFrame`. event_handlers.h has the events.
/// Every `App` has one, whatever scene is loaded.
class EventSystem final : public Object {
 public:
  /// The current `App`'s.
  static EventSystem& Current();

  /// How far a finger moves before it drags, in the pixels of the `Screen`: a tenth of an inch.
  float DragThreshold() const;

  /// The object that gets the keys, or null. A press anywhere else deselects it.
  SceneObject* Selected() const { return selected_.Get(); }
  /// Sends "deselect" and "select", unless it is selected already.
  void SetSelected(SceneObject* object);

  /// The object that a finger at this position of the screen would hit, or null.
  SceneObject* FindObjectAt(Vector2 position);
  /// Whether a finger on the object's middle would hit it.
  bool IsUncovered(const SceneObject& object);

 private:
  friend class Input;

  void SendKey(const KeyEvent& key);
  void SendText(const TextEvent& text);
  void SendComposition(const CompositionEvent& composition);
  void SendPointerEvents(const Input& input);
  void RescalePointers(Vector2 scale);

  void Follow(const Touch& touch);
  Pointer& GetPointer(int id, Vector2 position);

  std::vector<Pointer> pointers_;
  std::vector<Ref<Graphic>> hits_;  // kept for its memory
  Ref<SceneObject> selected_;
  bool isSelectionAnnounced_ = false;  // the selected object has had "select"
};

}  // namespace game
