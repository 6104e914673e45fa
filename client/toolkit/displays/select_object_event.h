#pragma once

#include "engine/input/send_event.h"
#include "engine/scene/scene_object.h"

namespace game {

/// Tells the screen around a display that the player picked its datum: `SelectObjectEvent<int>{siege}.Send(Owner())`.
template <class T>
struct SelectObjectEvent {
  class IHandler {
   public:
    virtual void OnSelected(SelectObjectEvent& eventData) = 0;

   protected:
    ~IHandler() = default;
  };

  /// To the handlers on the nearest object that has an enabled one, from the sender upwards. Returns whether any has.
  bool Send(SceneObject& sender) { return SendEventUpwards(&sender, &IHandler::OnSelected, *this); }

  T Selection;
};

}  // namespace game
