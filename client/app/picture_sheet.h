#pragma once

#include <vector>

#include "engine/graphics/picture.h"

namespace game {

/// Puts pictures of one size into one, in rows from the top.
Picture JoinPictures(const std::vector<Picture>& pictures, int columns);

}  // namespace game
