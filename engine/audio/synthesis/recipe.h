// A `.sound` file is a recipe in YAML, which the build turns into sound. Times are in seconds, frequencies in
// hertz or as notes (A4), and levels in decibels. A sword's hit, and a tune:
//
//     loudness: -24                                        tempo: 96
//     variants: 3                                          bar: 4
//     layers:                                              loop: true
//       - {wave: metal, pitch: 1400, decay: 0.3}           patterns: {chord: D3 A3 D4 A3 |}
//       - {wave: noise, bandpass: [4000, 900],             layers:
//          decay: 0.1, level: 3}                             - {use: instruments/flute.sound, notes: F5:3 E5 | D5:4 |}
//     reverb: {time: 0.5, level: -14}                        - {use: instruments/harp.sound, notes: $chord*2}
//
// The whole file is a layer, and a layer is either a tone or a list of `layers`. Only the whole file has:
//
//     variants: 1      how many clips to make; the others differ from the first in noise, pitch and decay
//     vary: 1          by how many semitones at most
//     loop: true       it repeats without a seam after its notes, or after that many seconds
//     stereo: false    for music; only mono sounds are heard from a direction
//
// A tone:
//
//     wave: sine       also triangle, saw, square and noise; and pluck, bell, metal, wood and drum, which decay
//     harmonics: [1, 0.4, 0.1]       in place of a wave: the strengths of its harmonics
//     pitch: C4        a list is a sweep: [900, 300, 400]
//     attack: 0.003
//     decay: 0.5       the time in which it dies away by 60 dB; it rings out, however short its note is
//     sustain: 0.6     the decay ends at this part of the peak; like a tone without decay, it is then held
//     length: 0.5      how long it is held; by default as long as its note, and in a loop without a break
//     release: 0.05    the fade after that
//     detune: 8        two more copies, that many cents higher and lower
//     fm: {ratio: 2, index: [4, 0]}        for a sine; the index may sweep
//     vibrato: {rate: 5, depth: 0.2}       in semitones
//     tremolo: {rate: 8, depth: 0.5}       from 0 to 1
//
// Every layer, in the order in which they apply:
//
//     use: harp.sound  that file's layer, with the keys beside it replaced; found beside this file, or from the top
//     transpose: -12   in semitones
//     lowpass: 2000    also highpass and bandpass; a list is a sweep, which in a loop should end where it starts
//     resonance: 0.7   of these filters
//     sweep: 0.1       how long its sweeps take; by default, the whole sound
//     notes: C4 E4:2   plays it once for each note, moved by the note's distance from C4; see notes.h
//     tempo: 120       also step, bar and patterns, which hold for the layers inside it too; see `NoteSettings`
//     repeat: {count: 6, every: 0.05, scatter: 0.5, fade: -3, vary: 2}
//                      in place of notes: late by up to that part of `every`, each softer, and off by semitones
//     echo: {delay: 0.25, feedback: 0.4, level: -9}
//     reverb: {time: 1.5, level: -12}
//     loudness: -23    scales it to that many LUFS, which also helps to balance layers without hearing them. The whole
//                      file gets -23 by default, or less if it would clip. Sounds under 0.4 s count as that long.
//     level: 0
//     pan: 0           from -1 (left) to 1, in stereo
//     at: 0            when it starts
#pragma once

#include <optional>
#include <vector>

#include "base/yaml.h"
#include "engine/assets/file_kind.h"
#include "engine/audio/synthesis/filters.h"
#include "engine/audio/synthesis/notes.h"
#include "engine/audio/synthesis/tone.h"

namespace game {

struct SoundRepeat {
  int Count = 2;
  float Every = 0.1f;
  float Scatter = 0;
  float Fade = 0;
  float Vary = 0;
};

struct SoundLayer {
  std::optional<Tone> OwnTone;
  std::vector<SoundLayer> Layers;
  float Transpose = 0;
  std::vector<SoundFilter> Filters;
  float Resonance = FLAT_RESONANCE;
  std::optional<float> SweepSeconds;
  std::optional<Melody> Notes;
  std::optional<SoundRepeat> Repeat;
  std::optional<Echo> WithEcho;
  std::optional<Reverb> WithReverb;
  std::optional<float> Loudness;
  float Level = 0;
  float Pan = 0;
  float At = 0;
};

struct SoundRecipe {
  SoundLayer Root;
  int Variants = 1;
  float Vary = 1;
  std::optional<double> LoopSeconds;
  bool IsStereo = false;
  /// That of the whole file, which is measured when all else is done.
  std::optional<float> Loudness;
  /// Where a sound that is too loud or silent is reported.
  SourceLine Source;
};

/// Throws `SourceError`.
SoundRecipe ReadSoundRecipe(const AssetSource& source);

}  // namespace game
