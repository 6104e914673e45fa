#pragma once

#include "engine/audio/ui_audio.h"
#include "engine/input/event_handlers.h"

namespace game {

class Selectable;

/// Plays when the player clicks the button or toggle on its object or presses it with Enter, but not when code changes
/// that. It leaves the widget's own events free for the screen. Write it before the widget, whose click may remove the
/// object.
///
///     ClickSound: {clickAudio: sounds/ui/click.yaml}
class ClickSound final : public UIAudio, public IPointerClickHandler, public ISubmitHandler {
 public:
  void OnPointerClick(PointerEventData& event) override;
  void OnSubmit(BaseEventData& event) override;

 private:
  void PlayFor(const Selectable* widget);
};

}  // namespace game
