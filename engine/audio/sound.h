#pragma once

#include <cstdint>
#include <vector>

namespace game {

/// The rate at which sounds are synthesised and mixed.
inline constexpr int SAMPLE_RATE = 48000;

/// Sound as it is stored and played.
struct Sound {
  int SampleRate = SAMPLE_RATE;
  int Channels = 1;
  std::vector<int16_t> Values;  // in stereo, left and right in turn

  /// Its length. A stereo sample is two values.
  int SampleCount() const { return static_cast<int>(Values.size()) / Channels; }
};

}  // namespace game
