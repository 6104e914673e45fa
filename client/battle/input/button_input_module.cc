/*
 * Passes taps on the battlefield to registered canvas rectangles. A tap is tested against the
 * buttons in the order of their registration, and a hit marks the event as used and raises the
 * button's click.
 */
#include "client/battle/input/button_input_module.h"

#include "engine/assets/fields.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/screen_points.h"

namespace game {

void WorldInputButton::Describe(Fields& fields) { fields.Add("OnClick", OnClick); }

void ButtonInputModule::RegisterButton(const Ref<WorldInputButton>& button) {
  // Drops expired buttons, and an earlier entry of the same button, which would otherwise be
  // clicked twice by one tap.
  std::erase_if(buttons_, [&](const Ref<WorldInputButton>& other) { return !other || other == button; });
  buttons_.push_back(button);
}

void ButtonInputModule::TapInput(PointerEventData& event) {
  // A copy, because a click may register more.
  for (const Ref<WorldInputButton>& button : std::vector(buttons_)) {
    if (!button || !button->IsActiveAndEnabled() || !FindCanvas(*button)) continue;
    if (!ContainsScreenPoint(GetRectTransform(*button), event.PressPosition)) continue;
    // The loop goes on after a hit, so overlapping buttons are all clicked.
    event.Use();
    button->OnClick.Raise();
  }
}

}  // namespace game
