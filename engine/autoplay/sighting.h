#pragma once

#include <string>

#include "engine/autoplay/on_screen.h"
#include "engine/math/rect.h"

namespace game {

/// What a player needs of a thing. Each includes those before it.
enum class Need {
  Visible,    // it is drawn, or would be if it were scrolled into view
  Shown,      // a part of it is on the screen, though perhaps behind something
  Reachable,  // a finger can land on it
  Usable,     // and the widget that gets the press is interactable, and not in a moving list
};

/// What came of looking for one thing.
struct Sighting {
  explicit operator bool() const { return Problem.empty(); }

  Ref<SceneObject> Object;
  /// On the screen: the middle of what is shown of it, or a free point if it has to be reachable and that one isn't.
  Vector2 Point{0};
  /// Why there is no such thing, or more than one. Empty if all is well.
  std::string Problem;
  bool IsAmbiguous = false;
};

/// Looks at the current `App`'s canvases. Of several things that fit, only those that meet the need count.
Sighting LookFor(const OnScreen& thing, Need need);

/// The box around a rectangle, in the screen's pixels.
Rect GetScreenBox(const SceneObject& object);
/// The part of that box that the screen and the masks above the object leave. Its size isn't positive if there is none.
Rect GetShownBox(const SceneObject& object);

}  // namespace game
