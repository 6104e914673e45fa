/*
 * Holds the arithmetic on sounds in the making. Add makes the target stereo and grows it before it
 * takes pointers to the samples, since both steps can move them. Channels are changed together, so
 * they stay equally long.
 */
#include "engine/audio/synthesis/waveform.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

namespace game {

float Waveform::Peak() const {
  float peak = 0;
  for (const std::vector<float>& channel : Channels) {
    for (const float value : channel) peak = std::max(peak, std::abs(value));
  }
  return peak;
}

void Waveform::Resize(size_t size) {
  // Checked before any channel is touched, so a failure leaves the sound as it was.
  if (size > SecondsToSamples(600)) throw std::length_error("[Waveform] The sound is longer than ten minutes.");
  for (std::vector<float>& channel : Channels) {
    // Effects add tails, and moving a whole piece of music takes longer than working them out.
    if (size > channel.capacity()) channel.reserve(size + size / 2);
    channel.resize(size);
  }
}

void Waveform::Scale(float gain) {
  if (gain == 1) return;
  for (std::vector<float>& channel : Channels) {
    for (float& value : channel) value *= gain;
  }
}

void Waveform::MakeStereo() {
  if (Channels.size() == 2) return;
  Scale(1 / std::numbers::sqrt2_v<float>);
  Channels.resize(2);
  // Copying the samples alone would not bring along the spare room of the left channel.
  Channels[1].reserve(Channels[0].capacity());
  Channels[1] = Channels[0];
}

void Waveform::Add(const Waveform& other, size_t start, float gain, float pan) {
  if (other.Channels.size() == 2 || pan != 0) MakeStereo();
  Resize(std::max(Size(), start + other.Size()));
  // The pan becomes an angle from 0 to a quarter turn. The squares of its cosine and sine add up
  // to 1, so the power stays the same everywhere; the middle gives each side 0.707.
  const float angle = (pan + 1) * std::numbers::pi_v<float> / 4;
  if (other.Channels.size() == 2) gain *= std::numbers::sqrt2_v<float>;  // in the middle, it stays as it is
  for (size_t channel = 0; channel < Channels.size(); ++channel) {
    const float factor = gain * (Channels.size() == 1 ? 1 : channel == 0 ? std::cos(angle) : std::sin(angle));
    // A mono source feeds both sides, since any index modulo 1 is 0.
    const std::vector<float>& from = other.Channels[channel % other.Channels.size()];
    float* to = Channels[channel].data() + start;
    for (size_t i = 0; i < from.size(); ++i) to[i] += factor * from[i];
  }
}

void Waveform::WrapAround(size_t size) {
  for (std::vector<float>& channel : Channels) {
    // A tail longer than the loop goes round several times. If the sound is shorter, nothing is
    // folded and Resize fills up with silence.
    for (size_t i = size; i < channel.size(); ++i) channel[i % size] += channel[i];
  }
  Resize(size);
}

size_t SecondsToSamples(double seconds) { return static_cast<size_t>(std::llround(seconds * SAMPLE_RATE)); }

}  // namespace game
