#pragma once

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <vector>

namespace game {

/// One value, or several that are passed at even times.
using Sweep = std::vector<float>;

/// The value at a progress from 0 to 1. After that it stays at the last one.
template <class Blend>
float EvaluateSweep(const Sweep& sweep, float progress, const Blend& blend) {
  const float place = std::min(progress, 1.0f) * static_cast<float>(sweep.size() - 1);
  const auto index = static_cast<size_t>(place);
  return index + 1 < sweep.size() ? blend(sweep[index], sweep[index + 1], place - std::floor(place)) : sweep.back();
}

inline float SweepLinearly(const Sweep& sweep, float progress) {
  return EvaluateSweep(sweep, progress, [](float from, float to, float part) { return std::lerp(from, to, part); });
}

/// Each octave takes the same time.
inline float SweepFrequency(const Sweep& sweep, float progress) {
  return EvaluateSweep(sweep, progress,
                       [](float from, float to, float part) { return from * std::pow(to / from, part); });
}

inline float SemitonesToRatio(float semitones) { return std::exp2(semitones / 12); }

}  // namespace game
