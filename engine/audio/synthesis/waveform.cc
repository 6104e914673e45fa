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
  if (size > SecondsToSamples(600)) throw std::length_error("[Waveform] The sound is longer than ten minutes.");
  for (std::vector<float>& channel : Channels) channel.resize(size);
}

void Waveform::Scale(float gain) {
  if (gain == 1) return;
  for (std::vector<float>& channel : Channels) {
    for (float& value : channel) value *= gain;
  }
}

void Waveform::Pan(float side) {
  const float angle = (side + 1) * std::numbers::pi_v<float> / 4;
  const float gain = Channels.size() == 1 ? 1 : std::numbers::sqrt2_v<float>;
  if (Channels.size() == 1) Channels.push_back(Channels[0]);
  const float left = gain * std::cos(angle);
  const float right = gain * std::sin(angle);
  for (float& value : Channels[0]) value *= left;
  for (float& value : Channels[1]) value *= right;
}

void Waveform::Add(const Waveform& other, size_t start, float gain) {
  if (Channels.size() < other.Channels.size()) Pan(0);
  if (Channels.size() > other.Channels.size()) gain /= std::numbers::sqrt2_v<float>;
  Resize(std::max(Size(), start + other.Size()));
  for (size_t channel = 0; channel < Channels.size(); ++channel) {
    const std::vector<float>& from = other.Channels[channel % other.Channels.size()];
    float* to = Channels[channel].data() + start;
    for (size_t i = 0; i < from.size(); ++i) to[i] += gain * from[i];
  }
}

void Waveform::WrapAround(size_t size) {
  for (std::vector<float>& channel : Channels) {
    for (size_t i = size; i < channel.size(); ++i) channel[i % size] += channel[i];
  }
  Resize(size);
}

size_t SecondsToSamples(double seconds) { return static_cast<size_t>(std::llround(seconds * SAMPLE_RATE)); }

}  // namespace game
