/*
 * Reads a YAML file into a tree of layers and the settings of the whole sound. For each layer, the
 * keys of a used file are merged in first; then the readers take the keys they know from one
 * shared list, and whatever is left is reported as a mistake. A reader can therefore refuse a key
 * simply by not taking it. The settings of the whole file are taken before its outermost layer is
 * read, because that layer gets the remaining keys.
 */
#include "engine/audio/synthesis/recipe.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <string_view>
#include <utility>

#include "engine/assets/codecs.h"

namespace game {
namespace {

/// The entries of a map. Each is taken by whoever understands it, and what is left over is a mistake.
class RecipeKeys {
 public:
  explicit RecipeKeys(const YamlNode& map) : entries_(map.AsMap()) {}

  std::optional<YamlNode> Take(std::string_view key) {
    const auto found = std::ranges::find(entries_, key, &YamlNode::Key);
    if (found == entries_.end()) return std::nullopt;
    YamlNode entry = std::move(*found);
    entries_.erase(found);
    return entry;
  }

  /// Leaves the value as it is if the key is missing.
  template <class Number>
  void Take(std::string_view key, Number& value, double min, double max) {
    if (const std::optional<YamlNode> entry = Take(key)) value = ReadNumber<Number>(*entry, min, max);
  }
  template <class Number>
  void Take(std::string_view key, std::optional<Number>& value, double min, double max) {
    if (const std::optional<YamlNode> entry = Take(key)) value = ReadNumber<Number>(*entry, min, max);
  }

  /// Hands the keys of a nested map to the function, if there is such a map.
  template <class Reader>
  void TakeMap(std::string_view key, const Reader& read) {
    // The function runs only if the key is there, so callers can switch an effect on inside it:
    // `echo: {}` gives an echo with its default values.
    const std::optional<YamlNode> entry = Take(key);
    if (!entry) return;
    RecipeKeys keys(*entry);
    read(keys);
    keys.RequireAllTaken(fmt::format("'{}'", key));
  }

  void AddMissing(const RecipeKeys& others) {
    for (const YamlNode& entry : others.entries_) {
      // Entries already here win, and they win whole: `echo: {level: -3}` replaces the other
      // file's echo and doesn't inherit its delay.
      if (std::ranges::count(entries_, entry.Key, &YamlNode::Key) == 0) entries_.push_back(entry);
    }
  }

  void RequireAllTaken(std::string_view what) const {
    if (!entries_.empty()) entries_[0].Fail(fmt::format("{} has no field '{}'", what, entries_[0].Key));
  }

  template <class Number>
  static Number ReadNumber(const YamlNode& node, double min, double max) {
    // Checked as a double first, so that a count of 1e12 gets the message about the range before
    // it is read as an integer.
    const auto number = node.AsNumber<double>();
    if (number < min || number > max) node.FailExpecting(fmt::format("a number from {} to {}", min, max));
    return node.AsNumber<Number>();
  }

 private:
  std::vector<YamlNode> entries_;
};

float ReadFrequency(const YamlNode& node) {
  // Notes need no range check: the names reach from Cb0 to B#8, about 15 to 8372 Hz.
  const std::optional<int> note = ParseNoteName(node.AsText());
  return note ? MIDDLE_C * SemitonesToRatio(static_cast<float>(*note)) : RecipeKeys::ReadNumber<float>(node, 10, 20000);
}

float ReadStrength(const YamlNode& node) { return RecipeKeys::ReadNumber<float>(node, 0, 50); }

/// One value, or a list of them.
std::vector<float> ReadRecipeValues(const YamlNode& node, float (*read)(const YamlNode&)) {
  if (!node.IsList()) return {read(node)};
  // Nobody gets an empty list, which `ApplyFilter` relies on when it asks for the last cutoff.
  if (node.Children.empty()) node.FailExpecting("at least one value");
  std::vector<float> values;
  for (const YamlNode& child : node.Children) values.push_back(read(child));
  return values;
}

void ReadToneModulation(RecipeKeys& keys, Tone* tone) {
  keys.Take("detune", tone->Detune, 0, 100);
  const auto readWobble = [&](std::string_view key, Tone::Wobble& wobble, double maxDepth) {
    keys.TakeMap(key, [&](RecipeKeys& inner) {
      inner.Take("rate", wobble.Rate, 0.05, 100);
      inner.Take("depth", wobble.Depth, 0, maxDepth);
    });
  };
  readWobble("vibrato", tone->Vibrato, 24);
  readWobble("tremolo", tone->Tremolo, 1);
  // For other tones `fm` stays untaken and is refused later. The harmonics are checked too,
  // because `ReadTone` leaves the wave at its default when it reads them.
  if (tone->Wave != Tone::Kind::Sine || !tone->Harmonics.empty()) return;
  keys.TakeMap("fm", [&](RecipeKeys& fm) {
    fm.Take("ratio", tone->FmRatio, 0.01, 32);
    const std::optional<YamlNode> index = fm.Take("index");
    tone->FmIndex = index ? ReadRecipeValues(*index, ReadStrength) : Sweep{1};
  });
}

Tone ReadTone(RecipeKeys& keys, const YamlNode& layer) {
  Tone tone;
  if (const std::optional<YamlNode> wave = keys.Take("wave")) {
    tone.Wave = static_cast<Tone::Kind>(ReadEnumerator(*wave, EnumNames(tone.Wave)));
  } else if (const std::optional<YamlNode> harmonics = keys.Take("harmonics")) {
    tone.Harmonics = ReadRecipeValues(*harmonics, ReadStrength);
  } else {
    layer.Fail("a layer needs 'wave', 'harmonics', 'layers' or 'use'");
  }
  if (const std::optional<YamlNode> pitch = keys.Take("pitch")) tone.Pitch = ReadRecipeValues(*pitch, ReadFrequency);
  // Comes after the wave is known and before `decay` is read, so that the recipe can still replace
  // it.
  if (tone.IsStruck()) tone.Decay = 1;
  // Shorter fades than these would click.
  keys.Take("attack", tone.Attack, 0.001, 30);
  keys.Take("release", tone.Release, 0.003, 30);
  keys.Take("decay", tone.Decay, 0.005, 30);
  keys.Take("sustain", tone.Sustain, 0, 1);
  keys.Take("length", tone.Length, 0.001, 300);
  ReadToneModulation(keys, &tone);
  return tone;
}

void ReadLayerEffects(RecipeKeys& keys, SoundLayer* layer) {
  using enum SoundFilter::Kind;
  // The filters are stored in this order, whatever their order in the recipe.
  for (const auto& [key, kind] : {std::pair{"lowpass", LowPass}, {"highpass", HighPass}, {"bandpass", BandPass}}) {
    if (const auto cutoff = keys.Take(key)) layer->Filters.push_back({kind, ReadRecipeValues(*cutoff, ReadFrequency)});
  }
  keys.Take("resonance", layer->Resonance, 0.3, 30);
  keys.TakeMap("echo", [&](RecipeKeys& inner) {
    Echo& echo = layer->WithEcho.emplace();
    inner.Take("delay", echo.Delay, 0.001, 4);
    // The limit keeps the loop in `ApplyEcho` finite. Even so, a feedback of 0.9 at level 0 adds
    // 88 delays, or 352 s if each lasts 4 s.
    inner.Take("feedback", echo.Feedback, 0, 0.9);
    inner.Take("level", echo.Level, -60, 0);
  });
  keys.TakeMap("reverb", [&](RecipeKeys& inner) {
    Reverb& reverb = layer->WithReverb.emplace();
    inner.Take("time", reverb.Time, 0.1, 10);
    inner.Take("level", reverb.Level, -60, 12);
  });
}

void ReadLayerSequence(RecipeKeys& keys, NoteSettings* settings, SoundLayer* layer) {
  // These must be up to date before the notes are read. Patterns are kept as YAML and parsed where
  // they are used, so they follow the tempo and step of the layer that plays them.
  keys.Take("tempo", settings->Tempo, 10, 2000);
  keys.Take("step", settings->Step, 0.01, 64);
  keys.Take("bar", settings->Bar, 0.25, 64);
  if (const std::optional<YamlNode> patterns = keys.Take("patterns")) {
    for (const YamlNode& pattern : patterns->AsMap()) settings->Patterns[pattern.Key] = pattern;
  }
  if (const std::optional<YamlNode> notes = keys.Take("notes")) {
    layer->Notes = ReadMelody(*notes, *settings);
    // Leaves `repeat` untaken, so a layer that has both is refused.
    return;
  }
  keys.TakeMap("repeat", [&](RecipeKeys& inner) {
    SoundRepeat& repeat = layer->Repeat.emplace();
    inner.Take("count", repeat.Count, 1, 1000);
    inner.Take("every", repeat.Every, 0.001, 60);
    inner.Take("scatter", repeat.Scatter, 0, 1);
    inner.Take("fade", repeat.Fade, -40, 6);
    inner.Take("vary", repeat.Vary, 0, 24);
  });
}

double FindEndOfNotes(const SoundLayer& layer) {
  // A layer's own notes decide, even if layers inside it have longer ones. The result is 0 if
  // there are no notes at all.
  if (layer.Notes) return layer.Notes->Length;
  double end = 0;
  for (const SoundLayer& inner : layer.Layers) end = std::max(end, FindEndOfNotes(inner));
  return end;
}

class RecipeReader {
 public:
  explicit RecipeReader(const AssetSource& source) : source_(source) {}

  SoundRecipe Read() const {
    const YamlNode file = LoadYaml(source_.Path());
    RecipeKeys keys = ExpandUse(file, 0);
    SoundRecipe recipe;
    const YamlNode* loudness = file.Find("loudness");
    recipe.Source = (loudness ? *loudness : file).Source;
    keys.Take("loudness", recipe.Loudness, -60, -6);
    keys.Take("variants", recipe.Variants, 1, 16);
    keys.Take("vary", recipe.Vary, 0, 12);
    if (const std::optional<YamlNode> stereo = keys.Take("stereo")) recipe.IsStereo = stereo->AsBool();
    const std::optional<YamlNode> loop = keys.Take("loop");
    // By now the keys of the whole file must be gone: a remaining `loudness` would be applied as
    // the layer's own, and the others would be refused. `loop` is evaluated only afterwards, since
    // it may need the length of the notes.
    recipe.Root = ReadLayer(file, std::move(keys), {}, 0);
    if (loop && loop->AsText() == "true") {
      // Eight beats at a tempo of 96 give a loop of 8 * 60 / 96 = 5 s.
      recipe.LoopSeconds = FindEndOfNotes(recipe.Root);
      if (*recipe.LoopSeconds < 0.05) loop->Fail("without notes, 'loop' needs a number of seconds");
    } else if (loop && loop->AsText() != "false") {
      recipe.LoopSeconds = RecipeKeys::ReadNumber<double>(*loop, 0.05, 300);
    }
    return recipe;
  }

 private:
  static constexpr int MAX_DEPTH = 16;

  // The used file may itself use another, which is merged first, so the nearest file wins. Each
  // layer passes through here before `ReadLayer`, so the check of the depth also stops a file that
  // has itself among its layers.
  RecipeKeys ExpandUse(const YamlNode& node, int depth) const {
    if (depth > MAX_DEPTH) node.Fail("the layers are nested too deeply; does a file use itself?");
    RecipeKeys keys(node);
    const std::optional<YamlNode> use = keys.Take("use");
    if (!use) return keys;
    if (!use->AsText().ends_with(".sound")) use->FailExpecting("a .sound file");
    // Starts from the file in which this `use` is written, which may be a used file and not the
    // recipe being built.
    std::filesystem::path path = std::filesystem::path(*use->Source.File).parent_path() / use->Scalar;
    if (!std::filesystem::exists(path)) path = source_.Folder / use->Scalar;
    if (!std::filesystem::exists(path)) use->Fail(fmt::format("there is no file '{}'", use->Scalar));
    RecipeKeys used = ExpandUse(LoadYaml(path), depth + 1);
    // These describe the used file's own clip.
    for (const char* key : {"loudness", "variants", "vary", "loop", "stereo"}) used.Take(key);
    keys.AddMissing(used);
    return keys;
  }

  // The settings are a copy: what a layer changes reaches the layers inside it, but not its
  // neighbours. The node serves only to report a missing tone.
  SoundLayer ReadLayer(const YamlNode& node, RecipeKeys keys, NoteSettings settings, int depth) const {
    SoundLayer layer;
    ReadLayerSequence(keys, &settings, &layer);
    // Decides the kind of layer. Keys of a tone stay untaken beside `layers`, so a `wave` there is
    // refused at the end.
    if (const std::optional<YamlNode> layers = keys.Take("layers")) {
      for (const YamlNode& inner : layers->AsList()) {
        layer.Layers.push_back(ReadLayer(inner, ExpandUse(inner, depth + 1), settings, depth + 1));
      }
    } else {
      layer.OwnTone = ReadTone(keys, node);
    }
    ReadLayerEffects(keys, &layer);
    keys.Take("transpose", layer.Transpose, -48, 48);
    keys.Take("sweep", layer.SweepSeconds, 0.002, 300);
    keys.Take("loudness", layer.Loudness, -70, 0);
    keys.Take("level", layer.Level, -80, 40);
    keys.Take("pan", layer.Pan, -1, 1);
    keys.Take("at", layer.At, 0, 300);
    // Has to come last, when every reader has taken its keys.
    keys.RequireAllTaken("this kind of layer");
    return layer;
  }

  const AssetSource& source_;
};

}  // namespace

SoundRecipe ReadSoundRecipe(const AssetSource& source) { return RecipeReader(source).Read(); }

}  // namespace game
