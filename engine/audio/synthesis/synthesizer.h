#pragma once

#include <string>

#include "engine/assets/file_kind.h"

namespace game {

/// Turns a recipe (see recipe.h) into a WAV file. The same recipe always gives the same bytes. Throws `SourceError`.
std::string BuildSound(const AssetSource& source);

}  // namespace game
