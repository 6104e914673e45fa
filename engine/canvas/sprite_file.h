// The file kind `.svg`: see sprite.h. The built file is a line with the border and whether it repeats, and then a PNG.
#pragma once

#include <string>

#include "engine/assets/file_kind.h"

namespace game {

/// Needs the program `rsvg-convert`.
std::string BuildSprite(const AssetSource& source);
Owned<Asset> LoadSprite(const AssetFile& file);

}  // namespace game
