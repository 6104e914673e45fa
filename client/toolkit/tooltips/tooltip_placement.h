// Where a tooltip goes. All rectangles are in the space of its canvas.
#pragma once

#include "engine/math/rect.h"

namespace game {

/// How the side is chosen: left or right, above or below, or the latter only for an owner at the top or bottom margin.
enum class TooltipAlignment { Horizontal, Vertical, Auto };
constexpr const char* EnumNames(TooltipAlignment) { return "Horizontal Vertical Auto"; }

enum class TooltipSide { None, Top, Bottom, Left, Right };
constexpr const char* EnumNames(TooltipSide) { return "None Top Bottom Left Right"; }

struct TooltipPlacement {
  Vector2 BodyCenter{0};
  /// The middle of the owner's edge.
  Vector2 PointerPosition{0};
  /// In degrees. 0 is for a body on the right.
  float PointerAngle = 0;
};

/// The side with more room. `allowed` is the screen without its margins.
TooltipSide ChooseTooltipSide(TooltipAlignment alignment, const Rect& owner, const Rect& screen, const Rect& allowed);

/// Puts the body beside the middle of the owner, wherever its pivot is, and then pushes it into the allowed area. If it
/// sticks out on opposite sides, the top or left edge is brought in.
TooltipPlacement PlaceTooltip(TooltipSide side, const Rect& owner, Vector2 bodySize, float gap, const Rect& allowed);

}  // namespace game
