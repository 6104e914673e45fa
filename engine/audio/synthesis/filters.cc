/*
 * Runs a waveform through filters, echo and reverb, in place and sample by sample. Each effect
 * first lengthens the waveform by an estimate of the time it takes to die away, then feeds the
 * samples through state that starts out silent. Filter and echo keep separate state for each
 * channel, while the reverb mixes the channels into one network and takes a different output for
 * each side.
 */
#include "engine/audio/synthesis/filters.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <vector>

#include "engine/audio/decibels.h"

namespace game {
namespace {

/// Added to what is fed back. Otherwise silence decays to denormal numbers, with which processors are very slow.
constexpr float DENORMAL_GUARD = 1e-18f;

/// A state-variable filter, which stays stable while its cutoff moves.
class MovingFilter {
 public:
  MovingFilter(SoundFilter::Kind kind, float resonance) : kind_(kind), damping_(1 / double{resonance}) {}

  // Has to come before the first `Process`: while `scale_` is 0, no sound gets through. The
  // frequency must stay below half the sample rate, where the tangent grows without limit.
  void SetCutoff(float frequency) {
    gain_ = std::tan(std::numbers::pi * frequency / SAMPLE_RATE);
    scale_ = 1 / (1 + gain_ * (gain_ + damping_));
  }

  float Process(float input) {
    const double high = (double{input} + DENORMAL_GUARD - (gain_ + damping_) * bandState_ - lowState_) * scale_;
    const double band = gain_ * high + bandState_;
    const double low = gain_ * band + lowState_;
    bandState_ = 2 * band - bandState_;
    lowState_ = 2 * low - lowState_;
    using enum SoundFilter::Kind;
    // High and band pass block the constant guard in the input, so they get it again here.
    return static_cast<float>(kind_ == LowPass ? low : (kind_ == HighPass ? high : damping_ * band) + DENORMAL_GUARD);
  }

 private:
  SoundFilter::Kind kind_;
  double damping_;
  double gain_ = 0;
  double scale_ = 0;
  double bandState_ = 0;
  double lowState_ = 0;
};

// A ring of samples. `Oldest` reads the slot that the next `Push` overwrites, so reading before
// pushing gives a delay of exactly `Length()` samples. The length must be at least 1.
class DelayLine {
 public:
  DelayLine(size_t length) : values_(length) {}

  size_t Length() const { return values_.size(); }
  float Oldest() const { return values_[next_]; }
  void Push(float value) {
    values_[next_] = value;
    if (++next_ == values_.size()) next_ = 0;
  }

 private:
  std::vector<float> values_;
  size_t next_ = 0;
};

/// Eight delay lines that feed each other, behind all-pass filters that blur sharp sounds.
class ReverbNetwork {
 public:
  explicit ReverbNetwork(float time) {
    float feedback = 0;
    for (size_t i = 0; i < LINES; ++i) {
      // Long or short, each line loses 60 dB over `time`: with 1.5 s, the line of 1061 samples
      // loses 60 * 1061 / 72000 = 0.88 dB a trip.
      gains_[i] = DecibelsToGain(-60 * static_cast<float>(lines_[i].Length()) / (time * SAMPLE_RATE));
      feedback += gains_[i] * gains_[i] / LINES;
    }
    // Makes the result about as loud as the input, however long it rings.
    outputGain_ = std::sqrt((1 - feedback) / 4);
  }

  /// Returns left and right.
  std::array<float, 2> Process(float input) {
    input += DENORMAL_GUARD;
    for (DelayLine& blur : blurs_) {
      const float delayed = blur.Oldest();
      const float fed = input + 0.6f * delayed;
      blur.Push(fed);
      input = delayed - 0.6f * fed;
    }
    std::array<float, 2> output{};
    float sum = 0;
    for (size_t i = 0; i < LINES; ++i) {
      dulled_[i] += 0.6f * (lines_[i].Oldest() - dulled_[i]);  // high frequencies die away sooner
      output[i % 2] += i % 4 < 2 ? dulled_[i] : -dulled_[i];
      sum += gains_[i] * dulled_[i];
    }
    // Needs a loop of its own, since `sum` must be complete and no line may be overwritten before
    // it is read. Taking a quarter of the sum from each value mixes the lines but keeps their
    // total energy, so the gains and the dulling alone decide how the sound dies away.
    for (size_t i = 0; i < LINES; ++i) {
      lines_[(i + 3) % LINES].Push((i % 3 == 0 ? -input : input) + gains_[i] * dulled_[i] - sum * 2 / LINES);
    }
    return {output[0] * outputGain_, output[1] * outputGain_};
  }

 private:
  static constexpr size_t LINES = 8;

  // The lengths are primes, so that the echoes don't fall together.
  std::array<DelayLine, 4> blurs_ = {149, 211, 379, 557};
  std::array<DelayLine, LINES> lines_ = {1061, 1327, 1607, 1949, 2273, 2659, 3061, 3541};
  std::array<float, LINES> gains_{};
  std::array<float, LINES> dulled_{};
  float outputGain_;
};

}  // namespace

void ApplyFilter(const SoundFilter& filter, float resonance, float sweepSeconds, Waveform* sound) {
  // By then the ringing at the last cutoff has fallen by about 109 dB. A resonance of 10 at 100 Hz
  // gives 0.4 s.
  const double ringSeconds = 4 * std::max(resonance, FLAT_RESONANCE) / filter.Cutoff.back();
  sound->Resize(sound->Size() + SecondsToSamples(ringSeconds) + 64);
  for (std::vector<float>& values : sound->Channels) {
    MovingFilter state(filter.Passes, resonance);
    for (size_t i = 0; i < values.size(); ++i) {
      if (i == 0 || (filter.Cutoff.size() > 1 && i % 8 == 0)) {
        state.SetCutoff(SweepFrequency(filter.Cutoff, static_cast<float>(i) / (sweepSeconds * SAMPLE_RATE)));
      }
      values[i] = state.Process(values[i]);
    }
  }
}

void ApplyEcho(const Echo& echo, Waveform* sound) {
  const size_t delay = SecondsToSamples(echo.Delay);
  const float firstGain = DecibelsToGain(echo.Level);
  // Adds one delay for each echo above -80 dB: a level of -9 and a feedback of 0.4 give 9. The
  // feedback must be below 1, or the loop wouldn't end.
  for (float gain = firstGain; gain > 1e-4f; gain *= echo.Feedback) sound->Resize(sound->Size() + delay);
  for (std::vector<float>& values : sound->Channels) {
    DelayLine line(delay);
    for (float& value : values) {
      const float delayed = line.Oldest();
      line.Push(value + echo.Feedback * delayed + DENORMAL_GUARD);
      value += firstGain * delayed;
    }
  }
}

void ApplyReverb(const Reverb& reverb, Waveform* sound) {
  sound->Resize(sound->Size() + SecondsToSamples(1.2 * reverb.Time + 0.2));
  ReverbNetwork network(reverb.Time);
  const float gain = DecibelsToGain(reverb.Level);
  const bool isStereo = sound->Channels.size() == 2;
  // In mono both names mean the same vector: the mean below is then the sample itself, and the
  // right side is skipped so that the reverb isn't added twice.
  std::vector<float>& left = sound->Channels.front();
  std::vector<float>& right = sound->Channels.back();
  for (size_t i = 0; i < left.size(); ++i) {
    const std::array<float, 2> wet = network.Process((left[i] + right[i]) / 2);
    left[i] += gain * wet[0];
    if (isStereo) right[i] += gain * wet[1];
  }
}

}  // namespace game
