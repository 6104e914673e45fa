#include "engine/audio/synthesis/loudness.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <vector>

namespace game {
namespace {

static_assert(SAMPLE_RATE == 48000, "the coefficients below are for this rate");

struct Biquad {
  double Process(double input) {
    const double output = B0 * input + First;
    First = B1 * input + Second - A1 * output;
    Second = B2 * input - A2 * output;
    return output;
  }

  double B0, B1, B2, A1, A2;
  double First = 0;
  double Second = 0;
};

/// The mean square of each stretch of 0.4 s, weighted as the ear does. One starts every 0.1 s.
std::vector<double> MeasureBlockPowers(const Waveform& sound) {
  constexpr size_t HOP = SAMPLE_RATE / 10;
  constexpr size_t HOPS_IN_BLOCK = 4;
  std::vector<double> hops(std::max(HOPS_IN_BLOCK, (sound.Size() + HOP - 1) / HOP));
  for (const std::vector<float>& values : sound.Channels) {
    Biquad head{1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585};
    Biquad bassCut{1, -2, 1, -1.99004745483398, 0.99007225036621};
    for (size_t i = 0; i < values.size(); ++i) {
      // The tiny offset keeps denormal numbers, which are very slow, out of silent stretches.
      const double weighted = bassCut.Process(head.Process(values[i] + 1e-18));
      hops[i / HOP] += weighted * weighted;
    }
  }
  std::vector<double> blocks;
  for (auto end = hops.begin() + HOPS_IN_BLOCK - 1; end != hops.end(); ++end) {
    blocks.push_back(std::accumulate(end - (HOPS_IN_BLOCK - 1), end + 1, 0.0) / (HOPS_IN_BLOCK * HOP));
  }
  return blocks;
}

}  // namespace

std::optional<float> MeasureLoudness(const Waveform& sound) {
  std::vector<double> blocks = MeasureBlockPowers(sound);
  const auto getMean = [&] {
    return std::accumulate(blocks.begin(), blocks.end(), 0.0) / static_cast<double>(blocks.size());
  };
  const auto dropBelow = [&](double limit) { std::erase_if(blocks, [&](double power) { return power < limit; }); };
  const double loudest = std::ranges::max(blocks);
  if (!(loudest > 1e-16)) return std::nullopt;
  // The standard's limit for silence is -70 LUFS. Here it is relative, since the sound hasn't got its level yet.
  dropBelow(loudest * 1e-5);
  dropBelow(getMean() / 10);
  return static_cast<float>(10 * std::log10(getMean()) - 0.691);
}

}  // namespace game
