#pragma once

#include "engine/widgets/scroll_view.h"

namespace game {

/// How much longer the content is than the viewport. 0 if it fits.
float GetScrollRange(const ScrollView& view, Axis axis);

/// One frame of a glide to a normalised position, in unscaled time: it covers `speed` times the remaining way in a
/// second. At a speed of 0 it jumps there.
void GlideTowards(ScrollView& view, Axis axis, float target, float speed);

}  // namespace game
