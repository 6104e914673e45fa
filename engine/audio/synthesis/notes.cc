/*
 * Turns the text of a recipe's notes into notes with times in seconds. The words are read in
 * order, and each note or rest moves a shared position on, counted in beats. A pattern is read by
 * the same code at the point where it is named, so it goes on from that position and adds to the
 * same list.
 */
#include "engine/audio/synthesis/notes.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <sstream>

#include "base/text.h"

namespace game {
namespace {

/// Removes the end of the word from the first of the marks on, and returns it. Empty if there is no such mark.
std::string_view CutWordAt(std::string_view* word, std::string_view marks) {
  // Without a mark the search gives `npos`, which `substr` would answer with an exception. The
  // mark stays at the front of what is returned: "D4:3" cut at ":" leaves "D4" and gives ":3".
  const std::string_view end = word->substr(std::min(word->find_first_of(marks), word->size()));
  word->remove_suffix(end.size());
  return end;
}

/// "3", "0.5" or "1/3".
std::optional<double> ParseSteps(std::string_view text) {
  // What can't be parsed counts as 0, which makes the quotient 0, infinite or not a number. The
  // range check refuses all three.
  const std::string_view divisor = CutWordAt(&text, "/");
  const double steps = ParseNumber<double>(text).value_or(0) /
                       (divisor.empty() ? 1 : ParseNumber<double>(divisor.substr(1)).value_or(0));
  return steps > 0 && steps <= 1000 ? std::optional(steps) : std::nullopt;
}

class MelodyReader {
 public:
  explicit MelodyReader(const NoteSettings& settings) : settings_(settings) {}

  void Read(const YamlNode& notes, int transposition) {
    std::istringstream words(notes.AsText());
    for (std::string word; words >> word;) {
      if (word == "|") {
        CheckBarLine(notes);
      } else if (!(word.starts_with('$') ? ReadPattern(word, transposition, notes) : ReadNote(word, transposition))) {
        notes.Fail(fmt::format("'{}' is no note, chord, rest or known pattern", word));
      }
      if (ToSeconds(beats_) > 600) notes.Fail("the notes last more than ten minutes");
    }
  }

  Melody Result() const { return {notes_, ToSeconds(beats_)}; }

 private:
  double ToSeconds(double beats) const { return beats * 60 / settings_.Tempo; }

  void CheckBarLine(const YamlNode& notes) const {
    // The remainder is the distance to the nearest bar line, so thirds that add up to slightly
    // less than a bar still pass. With a bar of 4, beat 7 is reported as 3 beats into bar 2.
    if (!settings_.Bar || std::abs(std::remainder(beats_, *settings_.Bar)) < 1e-6) return;
    notes.Fail(fmt::format("a bar line comes {:g} beats into bar {}", std::fmod(beats_, *settings_.Bar),
                           static_cast<int>(beats_ / *settings_.Bar) + 1));
  }

  bool ReadPattern(std::string_view word, int transposition, const YamlNode& notes) {
    // "$arp-2*4" loses "*4" first, then "-2", which leaves "$arp". A pattern with one of these
    // marks in its name can't be reached.
    const std::string_view times = CutWordAt(&word, "*");
    const std::string_view shift = CutWordAt(&word, "+-");
    const std::optional<int> count = times.empty() ? 1 : ParseNumber<int>(times.substr(1));
    const std::optional<int> semitones = shift.empty() ? 0 : ParseNumber<int>(shift.substr(shift[0] == '+' ? 1 : 0));
    const auto pattern = settings_.Patterns.find(word.substr(1));
    if (!count || *count < 1 || *count > 1000 || !semitones || *semitones < -48 || *semitones > 48 ||
        pattern == settings_.Patterns.end()) {
      return false;
    }
    // Looks only at patterns that are still being read, so using one twice in a row is fine, but
    // one that leads back to itself stops here instead of recursing forever.
    if (std::ranges::count(open_, &pattern->second) > 0) notes.Fail(fmt::format("'{}' contains itself", word));
    open_.push_back(&pattern->second);
    for (int i = 0; i < *count; ++i) Read(pattern->second, transposition + *semitones);
    open_.pop_back();
    return true;
  }

  bool ReadNote(std::string_view word, int transposition) {
    const std::string_view length = CutWordAt(&word, ":");
    const std::string_view accent = CutWordAt(&word, "!?");
    const std::optional<double> steps = length.empty() ? 1 : ParseSteps(length.substr(1));
    if (!steps || accent.size() > 1) return false;
    const double start = ToSeconds(beats_);
    const double beats = *steps * settings_.Step;
    // Moves on once for the whole word, so the notes of a chord share one start.
    beats_ += beats;
    if (word == "-") return true;
    const float level = accent.empty() ? 0.0f : accent == "!" ? 4.0f : -7.0f;
    for (const std::string_view name : Split(word, '+')) {
      const std::optional<int> semitones = name == "x" ? 0 : ParseNoteName(name);
      if (!semitones) return false;
      notes_.push_back({start, ToSeconds(beats), *semitones + transposition, level});
    }
    return true;
  }

  const NoteSettings& settings_;
  std::vector<const YamlNode*> open_;  // the patterns that are being read
  std::vector<Note> notes_;
  double beats_ = 0;
};

}  // namespace

std::optional<int> ParseNoteName(std::string_view name) {
  if (name.size() < 2 || name[0] < 'A' || name[0] > 'G' || name.back() < '0' || name.back() > '8') return std::nullopt;
  const std::string_view sign = name.substr(1, name.size() - 2);
  if (!sign.empty() && sign != "#" && sign != "b") return std::nullopt;
  // The spaces stand for the black keys, so the index is the number of semitones above C. "Bb3"
  // gives -12 + 11 - 1 = -2.
  const auto inOctave = static_cast<int>(std::string_view("C D EF G A B").find(name[0]));
  return 12 * (name.back() - '4') + inOctave + (sign == "#") - (sign == "b");
}

Melody ReadMelody(const YamlNode& notes, const NoteSettings& settings) {
  MelodyReader reader(settings);
  reader.Read(notes, 0);
  return reader.Result();
}

}  // namespace game
