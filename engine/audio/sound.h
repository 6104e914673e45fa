#pragma once

#include <cstdint>
#include <vector>

namespace game {

/// The rate of all sounds, from the synthesiser to the output.
inline constexpr int SAMPLE_RATE = 48000;

/// Plain sound, as it is made and heard.
struct Sound {
  int Channels = 1;
  std::vector<int16_t> Values;  // in stereo, left and right in turn

  /// Its length. A stereo sample is two values.
  int SampleCount() const { return static_cast<int>(Values.size()) / Channels; }
};

}  // namespace game
