#pragma once

#include <string>
#include <vector>

#include "engine/assets/file_kind.h"
#include "engine/audio/sound.h"

namespace game {

/// Makes the variants of a recipe (see recipe.h), always the same ones. Throws `SourceError`.
std::vector<Sound> SynthesizeSound(const AssetSource& source);
/// The same as the file that the client reads.
std::string BuildSound(const AssetSource& source);

}  // namespace game
