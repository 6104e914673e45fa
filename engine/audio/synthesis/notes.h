// The notes of a recipe are words with spaces between them:
//
//     C4  F#3  Bb4     a note that lasts one step; C4 is middle C
//     D4:3  D4:1/3     a note that lasts that many steps
//     D3+F3+A3:4       a chord
//     x  -             a beat at the layer's own pitch, and a rest
//     A4!  x?:2        louder and softer, by 4 and 7 dB
//     $verse           a pattern
//     $arp-2*4         a pattern two semitones lower (or higher, with +), four times
//     |                a bar line, which is checked if the recipe has a `bar`
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/yaml.h"

namespace game {

/// The pitch at which a note leaves a layer as it is, in hertz.
inline constexpr float MIDDLE_C = 261.6256f;

struct Note {
  double Start;  // in seconds, like the length
  double Length;
  int Semitones;  // from middle C
  float Level;    // in decibels
};

struct Melody {
  std::vector<Note> Notes;
  double Length = 0;  // in seconds, with the rests at its end
};

/// What a layer needs for reading its notes. It passes them on to the layers inside it.
struct NoteSettings {
  double Tempo = 120;  // beats a minute
  double Step = 1;     // in beats, like the bar
  std::optional<double> Bar;
  std::map<std::string, YamlNode, std::less<>> Patterns;
};

/// The semitones from middle C to a note such as "F#3". None if it is no note.
std::optional<int> ParseNoteName(std::string_view name);
/// Throws `SourceError`.
Melody ReadMelody(const YamlNode& notes, const NoteSettings& settings);

}  // namespace game
