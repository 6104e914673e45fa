#include "client/menus/widgets/keyboard_room.h"

#include "client/platform/current_device.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "engine/input/input.h"
#include "engine/widgets/input_field.h"

namespace game {

Routine MakeRoomForKeyboard(Ref<SceneObject> panel, Ref<InputField> field, float share) {
  if (CurrentDevice().Facts().Platform == Platform::Desktop) co_return;
  RectTransform& rect = *panel->GetComponent<RectTransform>();
  const Vector2 place = rect.AnchoredPosition();
  for (;; co_await NextFrame()) {
    // A press on a button ends the editing. It is only a click if the button is still there when the finger lifts.
    if (!Input::Current().Touches().empty()) continue;
    const bool isTyping = field->IsInteractable() && field->IsFocused();
    const float height = FindCanvas(rect)->RootRect().GetRect().Size().y;
    rect.SetAnchoredPosition(place + Vector2(0, isTyping ? height * share : 0));
  }
}

}  // namespace game
