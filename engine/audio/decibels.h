#pragma once

#include <algorithm>
#include <cmath>

namespace game {

/// A level of the mixer at or below this is silence.
inline constexpr float SILENT_LEVEL = -80;

/// The factor by which a level in decibels multiplies the samples.
inline float DecibelsToGain(float decibels) { return std::pow(10.0f, decibels / 20); }
/// Silence gives -200.
inline float GainToDecibels(float gain) { return 20 * std::log10(std::max(gain, 1e-10f)); }

}  // namespace game
