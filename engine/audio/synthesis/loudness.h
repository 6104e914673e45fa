#pragma once

#include <optional>

#include "engine/audio/synthesis/waveform.h"

namespace game {

/// How loud it seems, in LUFS, as ITU-R BS.1770 measures that: pauses and quiet tails don't count. What is shorter than
/// 0.4 s is filled up with silence. None if it is silent.
std::optional<float> MeasureLoudness(const Waveform& sound);

}  // namespace game
