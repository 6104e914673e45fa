/*
 * Renders one tone into a mono waveform. The constructor of ToneRenderer fixes the length,
 * FollowPitch adds up the phase in cycles_, the oscillators read their waves at that phase, and
 * the envelope is multiplied in last; noise skips the pitch and the oscillators. FollowPitch must
 * run before any oscillator, since it also finds topFrequency_, which decides how many overtones
 * fit below the limit. In an endless loop, wobbles, harmonic waves and FM are rounded to whole
 * cycles, so that the end meets the start.
 */
#include "engine/audio/synthesis/tone.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <utility>

namespace game {
namespace {

constexpr float HIGHEST_FREQUENCY = 20000;
constexpr float TONE_TURN = 2 * std::numbers::pi_v<float>;
/// The exponent of a fall by 60 dB.
constexpr float FULL_DECAY = 6.9078f;

/// One period of a wave.
class WaveTable {
 public:
  // The highest harmonic still gets 4096 / 256 = 16 table entries for each of its periods.
  static constexpr size_t MAX_HARMONICS = 256;

  static const WaveTable& Sine() {
    static const WaveTable sine = [] {
      WaveTable table;
      // The entry at SIZE repeats the start of the period, so At can read one past any index
      // without wrapping.
      for (size_t i = 0; i <= SIZE; ++i) table.values_[i] = std::sin(TONE_TURN * static_cast<float>(i) / SIZE);
      return table;
    }();
    return sine;
  }

  void AddHarmonic(size_t number, float strength) {
    const WaveTable& sine = Sine();
    // Reads the sine at a multiple of the speed: for harmonic 3, entry 2000 takes 6000 % 4096 =
    // 1904. The last entry takes index 0, which keeps it equal to the first.
    for (size_t i = 0; i <= SIZE; ++i) values_[i] += strength * sine.values_[i * number % SIZE];
  }

  float At(double cycles) const {
    // In units of 2^-32 cycles, the low 32 bits are the place within the period, and whole periods
    // drop out, also for negative values. The top 12 bits are the index and the rest blends two
    // entries: 2.25 cycles give index 1024, a quarter of the table. The count of cycles must stay
    // below 2^31 to fit.
    const auto phase = static_cast<uint32_t>(static_cast<int64_t>(cycles * 0x1p32));
    const size_t index = phase >> FRACTION_BITS;
    const float fraction = static_cast<float>(phase & ((1u << FRACTION_BITS) - 1)) / (1u << FRACTION_BITS);
    return values_[index] + fraction * (values_[index + 1] - values_[index]);
  }

 private:
  static constexpr int FRACTION_BITS = 20;
  static constexpr size_t SIZE = size_t{1} << (32 - FRACTION_BITS);

  std::array<float, SIZE + 1> values_{};
};

/// One of the sines of which a struck thing's sound consists.
struct Partial {
  float Ratio;
  float Strength;
  float Damping;  // how many times faster than the whole tone it dies away
};

std::vector<Partial> ListPartials(Tone::Kind kind) {
  switch (kind) {
    case Tone::Kind::Bell:
      return {{1, 0.8f, 1},      {2, 0.4f, 1.5f},     {3.01f, 0.2f, 2.2f},
              {4.17f, 0.16f, 3}, {5.43f, 0.1f, 4.5f}, {6.8f, 0.05f, 6}};
    case Tone::Kind::Metal:
      return {{1, 0.55f, 1},        {1.47f, 0.45f, 1.2f}, {2.09f, 0.4f, 1.4f},  {2.56f, 0.3f, 1.8f},
              {3.39f, 0.25f, 2.2f}, {4.22f, 0.2f, 2.8f},  {5.71f, 0.12f, 3.5f}, {7.13f, 0.08f, 5}};
    case Tone::Kind::Wood:
      return {{1, 0.9f, 1}, {2.76f, 0.35f, 2.5f}, {5.4f, 0.18f, 5}, {8.93f, 0.07f, 9}};
    case Tone::Kind::Drum:
      return {{1, 0.9f, 1}, {1.59f, 0.35f, 1.8f}, {2.14f, 0.22f, 2.6f}, {2.65f, 0.14f, 3.4f}, {3.16f, 0.08f, 4.5f}};
    default:
      break;
  }
  // A string that is plucked near one end.
  std::vector<Partial> partials;
  for (float number = 1; number <= 16; ++number) {
    // The sine turns negative from the sixth partial on, so strengths can have either sign. The
    // first partial has a damping of 1, so it decays just as the whole tone does.
    partials.push_back({number, 1.4f * std::sin(0.55f * number) / std::pow(number, 1.5f), 0.5f + 0.5f * number});
  }
  return partials;
}

float GetHarmonicStrength(const Tone& tone, size_t number) {
  // Numbers start at 1. Listed harmonics replace the wave's own, and those beyond the list are
  // silent.
  if (!tone.Harmonics.empty()) return number <= tone.Harmonics.size() ? tone.Harmonics[number - 1] : 0;
  const float share = 1 / static_cast<float>(number);
  const bool isOdd = number % 2 == 1;
  switch (tone.Wave) {
    case Tone::Kind::Saw:
      return 0.8f * share;
    case Tone::Kind::Square:
      return isOdd ? 0.9f * share : 0;
    case Tone::Kind::Triangle:
      // The signs alternate, giving 1, -1/9, 1/25 and so on. With equal signs, the wave would not
      // have straight sides.
      return isOdd ? (number % 4 == 1 ? share : -share) * share : 0;
    default:
      return number == 1 ? 1 : 0;
  }
}

/// Rises from 0 to 1 without a corner at either end.
float RiseSmoothly(float progress) {
  progress = std::clamp(progress, 0.0f, 1.0f);
  return progress * progress * (3 - 2 * progress);
}

// Serves for one tone only, since Render moves the result out. The tone is kept by reference and
// must live until then.
class ToneRenderer {
 public:
  ToneRenderer(const Tone& tone, std::optional<float> sweepSeconds, const Performance& performance)
      : tone_(tone), pitchRatio_(performance.PitchRatio), decay_(tone.Decay.value_or(0) * performance.DecayRatio) {
    // A tone that decays to nothing sets its own length, while others are held and then released.
    const bool ringsOut = tone.Decay && !tone.Sustain && !tone.Length;
    isEndless_ = performance.LoopSeconds && !tone.Decay && !tone.Length;
    release_ = ringsOut ? decay_ / 8 : tone.Release;
    const double held = tone.Length.value_or(performance.NoteSeconds.value_or(0.5));
    // With an attack of 0.01 and a decay of 0.8, a tone that rings out lasts 0.81 seconds, and the
    // last 0.1 of them fade what is left to zero. A held tone of 0.3 with a release of 0.05 lasts
    // 0.35.
    result_.Resize(SecondsToSamples(isEndless_ ? *performance.LoopSeconds
                                    : ringsOut ? tone.Attack + decay_
                                               : held + release_));
    // Taken from the rounded sample count, so that the release and the loop's cycles end exactly
    // where the samples do.
    seconds_ = static_cast<float>(result_.Size()) / SAMPLE_RATE;
    sweepSeconds_ = sweepSeconds.value_or(seconds_);
  }

  Waveform Render(Chance& chance) && {
    if (tone_.Wave == Tone::Kind::Noise) {
      for (float& value : result_.Channels[0]) value = chance.Between(-1.2f, 1.2f);
    } else {
      FollowPitch();
      AddOscillator(1, 0);
      if (tone_.Detune > 0) {
        // A Detune of 10 puts the two side voices 0.1 semitones below and above. They start at
        // random phases, so the three do not all begin in step.
        for (const float side : {-1.0f, 1.0f})
          AddOscillator(SemitonesToRatio(side * tone_.Detune / 100), chance.Value());
        // The power of three unrelated voices adds up to three times that of one, so the amplitude
        // is divided by the root of 3.
        result_.Scale(1 / std::numbers::sqrt3_v<float>);
      }
    }
    Follow([this](float time) { return GetEnvelope(time); },
           [values = result_.Channels[0].data()](size_t i, float gain) { values[i] *= gain; });
    return std::move(result_);
  }

 private:
  /// Visits each sample with the value of a slow function of time, which is only worked out for some of them.
  template <class Function, class Visitor>
  void Follow(const Function& function, const Visitor& visit) const {
    constexpr size_t STRIDE = 16;
    // The function is worked out at every 16th sample and at the end, with straight lines between.
    // The visitor gets the samples in order, which the running sum in FollowPitch relies on.
    float from = function(0.0f);
    for (size_t start = 0; start < result_.Size(); start += STRIDE) {
      const size_t end = std::min(start + STRIDE, result_.Size());
      const float to = function(static_cast<float>(end) / SAMPLE_RATE);
      const float step = (to - from) / static_cast<float>(end - start);
      for (size_t i = start; i < end; ++i, from += step) visit(i, from);
      // Starts again from the exact value, so that rounding errors of the steps don't pile up.
      from = to;
    }
  }

  /// From -1 to 1. In a loop, the rate is rounded to whole cycles.
  float GetWobble(const Tone::Wobble& wobble, float time) const {
    // At a rate of 5 in a loop of 0.65 seconds, 3.25 cycles become 3, which is a rate of about
    // 4.6. At least one cycle is kept.
    const float rate = isEndless_ ? std::max(1.0f, std::round(wobble.Rate * seconds_)) / seconds_ : wobble.Rate;
    return WaveTable::Sine().At(double{rate} * time);
  }

  float GetEnvelope(float time) const {
    // Tremolo only makes the tone quieter: with a Depth of 0.4, the gain moves between 0.6 and 1.
    float gain = 1 - tone_.Tremolo.Depth * (1 + GetWobble(tone_.Tremolo, time)) / 2;
    // An attack or release would be heard as a gap at each pass of the loop.
    if (isEndless_) return gain;
    gain *= RiseSmoothly(time / tone_.Attack) * RiseSmoothly((seconds_ - time) / release_);
    if (!tone_.Decay || time <= tone_.Attack) return gain;
    const float fallen = std::exp(-std::min(FULL_DECAY * (time - tone_.Attack) / decay_, 30.0f));
    // Falls from 1 towards the sustain level, or towards 0 without one. With a Sustain of 0.5, the
    // gain is 0.5005 once the decay time has passed.
    return gain * std::lerp(tone_.Sustain.value_or(0), 1.0f, fallen);
  }

  void FollowPitch() {
    const auto getFrequency = [this](float time) {
      const float vibrato = SemitonesToRatio(tone_.Vibrato.Depth * GetWobble(tone_.Vibrato, time));
      const float frequency = SweepFrequency(tone_.Pitch, time / sweepSeconds_) * pitchRatio_ * vibrato;
      // The highest frequency is noted before it is capped, so that AddOscillator sees how far the
      // pitch really goes and leaves out what would not fit.
      topFrequency_ = std::max(topFrequency_, frequency);
      return std::min(frequency, HIGHEST_FREQUENCY) / SAMPLE_RATE;
    };
    // The extra entry holds the cycles of the whole tone, which FitRatio needs.
    cycles_.resize(result_.Size() + 1);
    Follow(getFrequency, [this](size_t i, float step) { cycles_[i + 1] = cycles_[i] + step; });
  }

  /// In a loop, the nearest ratio at which a wave ends where it began.
  double FitRatio(double ratio) const {
    // If the loop holds 110.3 cycles, a ratio of 1 becomes 110 / 110.3, and the wave closes after
    // 110 cycles.
    return isEndless_ ? std::max(1.0, std::round(ratio * cycles_.back())) / cycles_.back() : ratio;
  }

  void AddOscillator(float ratio, float phase) {
    // How many times its own frequency still fits below the highest one.
    const float room = HIGHEST_FREQUENCY / (topFrequency_ * ratio);
    // Struck tones lose only the partials that lie too high. Others are left out if even their
    // fundamental does. With a top frequency of 5000 and a ratio of 1, there is room for 4 times
    // the fundamental.
    if (tone_.IsStruck()) {
      for (const Partial& partial : ListPartials(tone_.Wave)) {
        if (partial.Ratio <= room) AddPartial(partial, ratio, phase);
      }
    } else if (room >= 1) {
      tone_.FmIndex.empty() ? AddHarmonics(ratio, phase, room) : AddFm(ratio, phase, room);
    }
  }

  void AddPartial(const Partial& partial, float ratio, float phase) {
    // The envelope adds the decay that all partials share.
    const float fall = FULL_DECAY * (partial.Damping - 1) / (decay_ * SAMPLE_RATE);
    // A partial with a damping of 1 gets a factor of 1 and is left to the envelope. One with 3
    // falls by another 120 dB during the decay.
    const float factor = std::exp(-fall);
    const WaveTable& sine = WaveTable::Sine();
    const double speed = ratio * partial.Ratio;
    std::vector<float>& values = result_.Channels[0];
    float gain = partial.Strength;
    // Stops once the partial is about 80 dB below full scale, which saves most of the work for
    // fast ones.
    for (size_t i = 0; i < values.size() && std::abs(gain) > 1e-4f; ++i, gain *= factor) {
      values[i] += gain * sine.At(cycles_[i] * speed + phase);
    }
  }

  void AddHarmonics(float ratio, float phase, float room) {
    WaveTable table;
    // One table serves the whole tone, so its highest pitch sets the limit even while a sweep is
    // lower. With room for 4.5, it gets harmonics 1 to 4.
    for (size_t number = 1; number <= WaveTable::MAX_HARMONICS && static_cast<float>(number) <= room; ++number) {
      if (const float strength = GetHarmonicStrength(tone_, number); strength != 0) table.AddHarmonic(number, strength);
    }
    const double speed = FitRatio(ratio);
    std::vector<float>& values = result_.Channels[0];
    for (size_t i = 0; i < values.size(); ++i) values[i] += table.At(cycles_[i] * speed + phase);
  }

  void AddFm(float ratio, float phase, float room) {
    // FM has about 1.3 x index + 3 sidebands that matter.
    const float maxIndex = std::max(0.0f, ((room - 1) / tone_.FmRatio - 3) / 1.3f);
    // The limit above keeps the outermost sideband within the room: with room for 21 and an
    // FmRatio of 2, the index may reach (20 / 2 - 3) / 1.3, about 5.4. Carrier and modulator are
    // fitted separately, since both must close in a loop.
    const double carrier = FitRatio(ratio);
    const double modulator = FitRatio(ratio * tone_.FmRatio);
    const WaveTable& sine = WaveTable::Sine();
    std::vector<float>& values = result_.Channels[0];
    // The index is in radians, while At counts cycles, hence the division by a full turn.
    Follow(
        [&](float time) { return std::min(SweepLinearly(tone_.FmIndex, time / sweepSeconds_), maxIndex) / TONE_TURN; },
        [&](size_t i, float depth) {
          values[i] += sine.At(cycles_[i] * carrier + phase + depth * sine.At(cycles_[i] * modulator));
        });
  }

  const Tone& tone_;
  float pitchRatio_;
  float decay_;
  float release_ = 0;
  float seconds_ = 0;
  float sweepSeconds_ = 0;
  bool isEndless_ = false;
  std::vector<double> cycles_;  // how many periods lie before each sample, and before the end
  float topFrequency_ = 0;
  Waveform result_;
};

}  // namespace

Waveform RenderTone(const Tone& tone, std::optional<float> sweepSeconds, const Performance& performance,
                    Chance& chance) {
  return ToneRenderer(tone, sweepSeconds, performance).Render(chance);
}

}  // namespace game
