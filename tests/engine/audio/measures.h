// Measures of sound, for tests.
#pragma once

#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>
#include <vector>

#include "engine/audio/decibels.h"
#include "engine/audio/sound.h"

namespace game {

/// One channel, at `SAMPLE_RATE`.
struct Recording {
  /// From values in which the channels take turns.
  template <class Value>
  static Recording Of(const std::vector<Value>& values, size_t channel, size_t channels, float fullScale = 1) {
    Recording recording;
    for (size_t i = channel; i < values.size(); i += channels) {
      recording.Values.push_back(static_cast<float>(values[i]) / fullScale);
    }
    return recording;
  }

  double Seconds() const { return static_cast<double>(Values.size()) / SAMPLE_RATE; }
  Recording Part(double from, double to) const {
    const auto at = [&](double time) { return Values.begin() + std::lround(std::min(time, Seconds()) * SAMPLE_RATE); };
    return {{at(from), at(to)}};
  }

  /// In decibels, with the peak at full scale as 0.
  float Peak() const {
    float peak = 0;
    for (const float value : Values) peak = std::max(peak, std::abs(value));
    return GainToDecibels(peak);
  }
  /// The peak of the sine of that frequency in it, in decibels.
  float LevelAt(double frequency) const {
    std::complex<double> sum;
    const auto count = static_cast<double>(Values.size());
    for (double i = 0; const float value : Values) {
      const double window = 1 - std::cos(2 * std::numbers::pi * i / count);
      sum += value * window * std::polar(1.0, 2 * std::numbers::pi * frequency * i++ / SAMPLE_RATE);
    }
    return GainToDecibels(static_cast<float>(2 * std::abs(sum) / count));
  }
  /// The greatest difference between neighbours. A click shows as more than the wave itself has.
  float LargestStep() const {
    float step = 0;
    for (size_t i = 1; i < Values.size(); ++i) step = std::max(step, std::abs(Values[i] - Values[i - 1]));
    return step;
  }

  std::vector<float> Values;
};

/// Less than any sound that was meant.
inline constexpr float INAUDIBLE = -90;

}  // namespace game
