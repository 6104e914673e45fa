// WAV files with 16 bits, mono or stereo. A file holds the variants of a sound one after another, and cue points mark
// where they start.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/sound.h"

namespace game {

/// There must be at least one variant, and all must have the same rate and channels.
std::string EncodeWav(const std::vector<Sound>& variants);
/// Returns at least one variant, and no empty one. Throws if the file is damaged or has another format.
std::vector<Sound> DecodeWav(std::string_view bytes);

}  // namespace game
