#pragma once

#include "engine/audio/ui_audio.h"
#include "engine/input/event_handlers.h"

namespace game {

/// Plays when the player clicks the button or toggle on its object, but not when code changes that. It leaves the
/// widget's own events free for the screen. Write it before the widget, whose click may remove the object.
///
///     ClickSound: {clickAudio: sounds/ui/click.yaml}
class ClickSound final : public UIAudio, public IPointerClickHandler {
 public:
  void OnPointerClick(PointerEventData& event) override;
};

}  // namespace game
