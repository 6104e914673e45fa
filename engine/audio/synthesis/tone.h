#pragma once

#include <optional>
#include <vector>

#include "engine/audio/synthesis/notes.h"
#include "engine/audio/synthesis/sweep.h"
#include "engine/audio/synthesis/waveform.h"
#include "engine/core/chance.h"

namespace game {

/// An oscillator with its envelope. recipe.h describes the fields.
struct Tone {
  enum class Kind { Sine, Triangle, Saw, Square, Noise, Pluck, Bell, Metal, Wood, Drum };
  friend constexpr const char* EnumNames(Kind) { return "sine triangle saw square noise pluck bell metal wood drum"; }

  struct Wobble {
    float Rate = 5;
    float Depth = 0;
  };

  bool IsStruck() const { return Wave >= Kind::Pluck; }

  Kind Wave = Kind::Sine;
  std::vector<float> Harmonics;
  Sweep Pitch = {MIDDLE_C};
  float Attack = 0.003f;
  std::optional<float> Decay;
  std::optional<float> Sustain;
  std::optional<float> Length;
  float Release = 0.05f;
  float Detune = 0;
  float FmRatio = 1;
  Sweep FmIndex;  // empty without FM
  Wobble Vibrato;
  Wobble Tremolo;
};

/// How a tone is played this time.
struct Performance {
  float PitchRatio = 1;
  float DecayRatio = 1;
  std::optional<double> NoteSeconds;
  /// The length of the loop, for a tone that is held all through it.
  std::optional<double> LoopSeconds;
};

/// It starts and ends at zero, except in a loop, where its end fits its start. No part of it is above 20 kHz, so
/// nothing folds back as a wrong pitch.
Waveform RenderTone(const Tone& tone, std::optional<float> sweepSeconds, const Performance& performance,
                    Chance& chance);

}  // namespace game
