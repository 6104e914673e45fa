// Filters, echo and reverb. Each makes the sound longer by the time that it needs to die away, so nothing is cut off,
// and the end of a loop can be mixed into its beginning.
#pragma once

#include "engine/audio/synthesis/sweep.h"
#include "engine/audio/synthesis/waveform.h"

namespace game {

/// The highest resonance at which a filter has no peak.
inline constexpr float FLAT_RESONANCE = 0.7071f;

/// It falls by 12 dB an octave, or by 6 on both sides of a band.
struct SoundFilter {
  enum class Kind { LowPass, HighPass, BandPass };

  Kind Passes;
  Sweep Cutoff;
};

struct Echo {
  float Delay = 0.25f;
  float Feedback = 0.4f;  // each echo's part of the one before
  float Level = -9;       // of the first
};

struct Reverb {
  float Time = 1.5f;  // in which it dies away by 60 dB
  float Level = -12;
};

void ApplyFilter(const SoundFilter& filter, float resonance, float sweepSeconds, Waveform* sound);
void ApplyEcho(const Echo& echo, Waveform* sound);
void ApplyReverb(const Reverb& reverb, Waveform* sound);

}  // namespace game
