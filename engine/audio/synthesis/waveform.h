#pragma once

#include <cstddef>
#include <vector>

#include "engine/audio/sound.h"

namespace game {

/// Sound while it is being made, at `SAMPLE_RATE`. Full scale is 1.
struct Waveform {
  /// One, or left and right. They have the same length.
  std::vector<std::vector<float>> Channels = std::vector<std::vector<float>>(1);

  size_t Size() const { return Channels[0].size(); }
  float Peak() const;

  /// Throws beyond ten minutes.
  void Resize(size_t size);
  void Scale(float gain);
  /// A mono sound moves to the middle, and stays as loud as it was.
  void MakeStereo();
  /// Mixes another in, with a pan from -1 (left) to 1. It grows and becomes stereo where that is needed.
  void Add(const Waveform& other, size_t start = 0, float gain = 1, float pan = 0);
  /// Mixes what comes after that size into the beginning, as it would sound if it were repeated.
  void WrapAround(size_t size);
};

size_t SecondsToSamples(double seconds);

}  // namespace game
