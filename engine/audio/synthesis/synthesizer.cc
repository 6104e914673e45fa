/*
 * Turns a sound recipe into finished 16-bit sounds, one for each variant. Each variant gets its
 * own Synthesizer, seeded with the variant's index, so a recipe gives the same sounds each time.
 * Render works through a tree of layers by recursion: AddLayer chooses how a layer is played, and
 * RenderOnce makes its tone and hands the inner layers back to AddLayer. The random numbers of a
 * variant come from one shared generator, so reordering the calls that draw from it changes the
 * sound.
 */
#include "engine/audio/synthesis/synthesizer.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <utility>
#include <vector>

#include "engine/audio/decibels.h"
#include "engine/audio/stored_sound.h"
#include "engine/audio/synthesis/loudness.h"
#include "engine/audio/synthesis/recipe.h"

namespace game {
namespace {

constexpr float DEFAULT_LOUDNESS = -23;
/// Leaves room for the peaks between samples.
constexpr float HIGHEST_PEAK = -1;

/// Cuts off the end from where it stays 60 dB below the peak.
void TrimQuietEnd(Waveform* sound) {
  // An amplitude ratio of 1000 is 60 dB: with a peak of 0.5, values up to 0.0005 count as quiet.
  const float limit = sound->Peak() / 1000;
  size_t end = 0;
  for (const std::vector<float>& values : sound->Channels) {
    const auto last =
        std::find_if(values.rbegin(), values.rend(), [&](float value) { return std::abs(value) > limit; });
    // The distance from the last loud sample to rend is the count of samples up to and including
    // it, or 0 for a silent channel. The longer channel decides, so that both are cut at the same
    // place.
    end = std::max(end, static_cast<size_t>(values.rend() - last));
  }
  // The last 10 ms after the cut fall in a straight line to exactly 0. Resize may also lengthen
  // the sound here, which keeps every index of the fade valid.
  constexpr size_t FADE = SAMPLE_RATE / 100;
  sound->Resize(end + FADE);
  for (std::vector<float>& values : sound->Channels) {
    for (size_t i = 0; i < FADE; ++i) values[end + i] *= static_cast<float>(FADE - 1 - i) / FADE;
  }
}

Sound ToSound(const Waveform& sound) {
  const size_t channels = sound.Channels.size();
  Sound plain{static_cast<int>(channels), std::vector<int16_t>(sound.Size() * channels)};
  for (size_t channel = 0; channel < channels; ++channel) {
    for (size_t i = 0; i < sound.Size(); ++i) {
      const float value = sound.Channels[channel][i] * 32767;
      // Channels are interleaved, so stereo goes left, right, left, right. The cast drops the
      // fraction, so half is added with the value's own sign to round to the nearest: -2.7 becomes
      // -3.2 and then -3. Normalize has already kept the peak below full scale.
      plain.Values[i * channels + channel] = static_cast<int16_t>(value + std::copysign(0.5f, value));
    }
  }
  return plain;
}

/// Makes one variant of a recipe.
class Synthesizer {
 public:
  // Keeps a reference to the recipe, which must outlive this object.
  Synthesizer(const SoundRecipe& recipe, int variant)
      : recipe_(recipe), variant_(variant), chance_(static_cast<uint32_t>(variant)) {}

  Waveform Render() {
    Performance performance{.NoteSeconds = {}, .LoopSeconds = recipe_.LoopSeconds};
    if (variant_ > 0) {
      // Higher and lower in turn, and further each time, so that no two are alike.
      const float reach = static_cast<float>((variant_ + 1) / 2) / static_cast<float>(recipe_.Variants / 2);
      // Variant 0 keeps the written pitch. With 5 variants and a Vary of 2, the others are shifted
      // by +1, -1, +2 and -2 semitones.
      performance.PitchRatio = SemitonesToRatio(recipe_.Vary * (variant_ % 2 == 1 ? reach : -reach));
    }
    Waveform sound;
    AddLayer(recipe_.Root, performance, &sound);
    if (recipe_.IsStereo) sound.MakeStereo();
    ApplyFilter({SoundFilter::Kind::HighPass, {20}}, FLAT_RESONANCE, 1, &sound);  // removes any offset
    // Folding the tail into the start, or cutting it off, changes the peak and the loudness, so it
    // has to come before Normalize.
    recipe_.LoopSeconds ? sound.WrapAround(SecondsToSamples(*recipe_.LoopSeconds)) : TrimQuietEnd(&sound);
    Normalize(&sound);
    return sound;
  }

 private:
  // The performance is passed by value, so a transposition reaches this layer and those inside it,
  // but not its siblings. Notes take precedence over Repeat if a layer has both.
  void AddLayer(const SoundLayer& layer, Performance performance, Waveform* mix) {
    performance.PitchRatio *= SemitonesToRatio(layer.Transpose);
    Waveform sound = layer.Notes    ? RenderNotes(layer, performance)
                     : layer.Repeat ? RenderRepeats(layer, performance)
                                    : RenderOnce(layer, performance);
    // Echo comes before reverb, so the reverb also works on the echoes.
    if (layer.WithEcho) ApplyEcho(*layer.WithEcho, &sound);
    if (layer.WithReverb) {
      if (recipe_.IsStereo) sound.MakeStereo();
      ApplyReverb(*layer.WithReverb, &sound);
    }
    float level = layer.Level;
    // Level is added on top of the wanted loudness: with -20 wanted, -26 measured and a Level of
    // -3, the gain is 3 dB. A layer that can't be measured is left at its Level.
    if (layer.Loudness) level += *layer.Loudness - Measure(sound).value_or(*layer.Loudness);
    const float pan = recipe_.IsStereo ? layer.Pan : 0;
    if (mix->Size() == 0 && layer.At == 0 && pan == 0) {
      sound.Scale(DecibelsToGain(level));
      *mix = std::move(sound);  // saves a copy of what may be the whole piece
    } else {
      mix->Add(sound, SecondsToSamples(layer.At), DecibelsToGain(level), pan);
    }
  }

  Waveform RenderOnce(const SoundLayer& layer, Performance performance) {
    Waveform sound;
    if (layer.OwnTone) {
      // Variant 0 keeps the written decay. The changed ratio is also passed to the inner layers,
      // where one with its own tone draws a new one.
      if (variant_ > 0) performance.DecayRatio = chance_.Between(0.85f, 1.15f);
      sound = RenderTone(*layer.OwnTone, layer.SweepSeconds, performance, chance_);
    }
    for (const SoundLayer& inner : layer.Layers) AddLayer(inner, performance, &sound);
    // The extra sample keeps the length above zero even if nothing was made.
    const float seconds = static_cast<float>(sound.Size() + 1) / SAMPLE_RATE;
    for (const SoundFilter& filter : layer.Filters) {
      ApplyFilter(filter, layer.Resonance, layer.SweepSeconds.value_or(seconds), &sound);
    }
    return sound;
  }

  Waveform RenderNotes(const SoundLayer& layer, const Performance& performance) {
    // Music has few different notes, so each is made only once.
    std::map<std::pair<int, double>, Waveform> made;
    Waveform sound;
    // Gives the piece its full length at once, so that Add has to grow it only for notes that ring
    // past the end.
    sound.Resize(SecondsToSamples(layer.Notes->Length));
    for (const Note& note : layer.Notes->Notes) {
      const auto [entry, isNew] = made.try_emplace({note.Semitones, note.Length});
      if (isNew) {
        const float ratio = performance.PitchRatio * SemitonesToRatio(static_cast<float>(note.Semitones));
        // Without LoopSeconds, the note ends with its own release or decay. In a loop, what rings
        // past the end is folded back by WrapAround later.
        entry->second = RenderOnce(layer, {.PitchRatio = ratio, .NoteSeconds = note.Length, .LoopSeconds = {}});
      }
      // No player strikes two notes exactly alike.
      sound.Add(entry->second, SecondsToSamples(note.Start), DecibelsToGain(note.Level + chance_.Between(-1, 1)));
    }
    return sound;
  }

  Waveform RenderRepeats(const SoundLayer& layer, const Performance& performance) {
    const SoundRepeat& repeat = *layer.Repeat;
    Waveform sound;
    for (int i = 0; i < repeat.Count; ++i) {
      const auto number = static_cast<float>(i);
      // With Every at 0.2, Scatter at 0.5 and a random value of 0.4, the repeat with number 3
      // starts at 0.2 * 3.2 = 0.64 seconds.
      const float start = repeat.Every * (number + repeat.Scatter * chance_.Value());
      const float ratio = performance.PitchRatio * SemitonesToRatio(chance_.Between(-repeat.Vary, repeat.Vary));
      // Unlike notes, each repeat is rendered anew, so random parts such as noise differ. Fade
      // adds up: at -6, the third repeat is 12 dB quieter than the first.
      sound.Add(RenderOnce(layer, {.PitchRatio = ratio, .NoteSeconds = repeat.Every, .LoopSeconds = {}}),
                SecondsToSamples(start), DecibelsToGain(std::clamp(number * repeat.Fade, -120.0f, 60.0f)));
    }
    return sound;
  }

  /// A short loop is measured while it repeats, since no silence follows it.
  std::optional<float> Measure(const Waveform& sound) const {
    if (!recipe_.LoopSeconds || *recipe_.LoopSeconds >= 1) return MeasureLoudness(sound);
    Waveform repeated;
    const size_t period = SecondsToSamples(*recipe_.LoopSeconds);
    // A loop of 0.25 seconds is laid down 40 times. A tail longer than the loop overlaps the next
    // pass, just as it will once it is wrapped around.
    for (size_t start = 0; start < SecondsToSamples(10); start += period) repeated.Add(sound, start);
    return MeasureLoudness(repeated);
  }

  void Normalize(Waveform* sound) const {
    const std::optional<float> loudness = Measure(*sound);
    if (!loudness) recipe_.Source.Fail("the sound is silent");
    // Loudness and peak rise together in decibels, so this is the loudness at which the peak
    // reaches its limit. A loudness of -18 with a peak of -3 allows -16: a recipe that wants -14
    // fails, and one without a wish is set to -23.
    const float loudest = *loudness + HIGHEST_PEAK - GainToDecibels(sound->Peak());
    if (recipe_.Loudness && *recipe_.Loudness > loudest) {
      recipe_.Source.Fail(fmt::format("the sound would clip; its loudness can be {} at most", std::floor(loudest)));
    }
    sound->Scale(DecibelsToGain(recipe_.Loudness.value_or(std::min(DEFAULT_LOUDNESS, loudest)) - *loudness));
  }

  const SoundRecipe& recipe_;
  int variant_;
  Chance chance_;
};

std::vector<Sound> SynthesizeVariants(const SoundRecipe& recipe) {
  std::vector<Sound> variants;
  for (int i = 0; i < recipe.Variants; ++i) variants.push_back(ToSound(Synthesizer(recipe, i).Render()));
  return variants;
}

}  // namespace

std::vector<Sound> SynthesizeSound(const AssetSource& source) { return SynthesizeVariants(ReadSoundRecipe(source)); }

std::string BuildSound(const AssetSource& source) {
  // The recipe is read here instead of through SynthesizeSound, because StoreSounds must also be
  // told whether it loops.
  const SoundRecipe recipe = ReadSoundRecipe(source);
  return StoreSounds(SynthesizeVariants(recipe), recipe.LoopSeconds.has_value());
}

}  // namespace game
