/*
 * Works out where a tooltip's body and pointer go, from rectangles alone and with y pointing up.
 * The side is chosen first, then passed to PlaceTooltip, which treats None like Right.
 */
#include "client/toolkit/tooltips/tooltip_placement.h"

#include <algorithm>
#include <utility>

namespace game {

TooltipSide ChooseTooltipSide(TooltipAlignment alignment, const Rect& owner, const Rect& screen, const Rect& allowed) {
  const bool isInMargin = owner.Min().y < allowed.Min().y || owner.Max().y > allowed.Max().y;
  const Vector2 roomBefore = owner.Min() - screen.Min();
  const Vector2 roomAfter = screen.Max() - owner.Max();
  if (alignment == TooltipAlignment::Vertical || (alignment == TooltipAlignment::Auto && isInMargin)) {
    // Equal room gives Top here and Right below. With 700 free on the left and 200 on the right,
    // the body goes left.
    return roomBefore.y > roomAfter.y ? TooltipSide::Bottom : TooltipSide::Top;
  }
  return roomBefore.x > roomAfter.x ? TooltipSide::Left : TooltipSide::Right;
}

TooltipPlacement PlaceTooltip(TooltipSide side, const Rect& owner, Vector2 bodySize, float gap, const Rect& allowed) {
  const auto [direction, angle] = side == TooltipSide::Top      ? std::pair(Vector2(0, 1), 90.0f)
                                  : side == TooltipSide::Left   ? std::pair(Vector2(-1, 0), 180.0f)
                                  : side == TooltipSide::Bottom ? std::pair(Vector2(0, -1), 270.0f)
                                                                : std::pair(Vector2(1, 0), 0.0f);
  const Vector2 half = bodySize * 0.5f;
  const Vector2 edge = owner.Center() + direction * owner.Size() * 0.5f;
  // The zero in direction cancels the other axis. For an owner from x = 100 to 200, a body 300
  // wide on the right and a gap of 20, the centre is 200 + 150 + 20 = 370.
  const Vector2 wanted = edge + direction * (half + gap);
  const Vector2 lowest = allowed.Min() + half;
  const Vector2 highest = allowed.Max() - half;
  // std::clamp won't do, as lowest exceeds highest for a body larger than the area. With y from 0
  // to 100 and a height of 140 they are 70 and 30; a wanted 50 becomes 30, which puts the top at
  // 100.
  const Vector2 center(wanted.x < lowest.x ? lowest.x : std::min(wanted.x, highest.x),
                       wanted.y > highest.y ? highest.y : std::max(wanted.y, lowest.y));
  return {center, edge, angle};
}

}  // namespace game
