/*
 * Writes short YAML recipes to a temporary folder, has them synthesized, and measures level,
 * pitch, timing and loop points of the result. Most tests go through Synthesize, which keeps the
 * first channel of the first variant, while SynthesizeAll is for tests that need more variants or
 * channels. Expected numbers are mostly worked out from decibels, note lengths or filter curves,
 * so a change in what a recipe field means shows up as a wrong level.
 */
#include <gmock/gmock.h>

#include <numeric>

#include "base/yaml.h"
#include "engine/audio/synthesis/synthesizer.h"
#include "tests/engine/audio/measures.h"
#include "tests/temporary_folder.h"

namespace game {
namespace {

// Works for both SynthesizeSound and BuildSound, as the result type follows from the function
// passed in. The folder lives only until the return, so the function has to read all its files
// before it comes back. The second line of bad.sound holds a misspelt field on purpose: a test
// expects the error to name that file and line.
template <class Result>
Result WithRecipe(const std::string& recipe, Result (*make)(const AssetSource& source)) {
  const TemporaryFolder folder;
  folder.Write("instruments/beep.sound", "{wave: sine, release: 0.01, loudness: -50, variants: 5}");
  folder.Write("instruments/bad.sound", "wave: sine\npich: 3");
  folder.Write("sounds/test.sound", recipe);
  return make({folder.Path(), "sounds/test.sound"});
}

std::vector<Sound> SynthesizeAll(const std::string& recipe) { return WithRecipe(recipe, SynthesizeSound); }

Recording ChannelOf(const Sound& sound, size_t channel = 0) {
  return Recording::Of(sound.Values, channel, static_cast<size_t>(sound.Channels), 32767);
}

Recording Synthesize(const std::string& recipe) { return ChannelOf(SynthesizeAll(recipe).at(0)); }

TEST(Synthesis, ReachesTheStatedLoudness) {
  // By the standard's definition, a full-scale sine of 1 kHz on one channel has -3 LUFS.
  EXPECT_NEAR(Synthesize("{wave: sine, pitch: 1000, loop: 0.1, loudness: -23}").Peak(), -20, 0.1);
  // The lowpass would weaken the 1000 Hz layer a lot, but loudness is reached after filtering.
  // That layer ends at -20 - 4 = -24, which is 6 dB above the -30 of the other.
  const Recording layers = Synthesize(R"(
loop: 1
layers:
  - {wave: sine, pitch: 900, loudness: -30}
  - {wave: sine, pitch: 1000, lowpass: 200, loudness: -20, level: -4}
)");
  EXPECT_NEAR(layers.LevelAt(1000) - layers.LevelAt(900), 6, 0.5);
}

TEST(Synthesis, MakesEveryWaveInTuneWithoutClicksOrOffset) {
  for (const std::string wave : {"sine", "triangle", "saw", "square", "pluck", "bell", "metal", "wood", "drum"}) {
    SCOPED_TRACE(wave);
    const Recording sound = Synthesize("{pitch: A4, decay: 1, wave: " + wave + "}");
    EXPECT_GT(sound.LevelAt(440), std::max(sound.LevelAt(430), sound.LevelAt(450)) + 10);
    // The decay is the time in which a sound falls by 60 dB. With a decay of 1 s, two parts that
    // lie 0.3 s apart differ by 18 dB.
    EXPECT_NEAR(sound.Part(0.5, 0.6).LevelAt(440) - sound.Part(0.2, 0.3).LevelAt(440), -18, 0.5);
    // A start far below the peak and a last sample of zero mean no click at either end.
    EXPECT_LT(sound.Part(0, 0.0001).Peak(), sound.Peak() - 35);
    EXPECT_EQ(sound.Values.back(), 0);
    EXPECT_NEAR(std::accumulate(sound.Values.begin(), sound.Values.end(), 0.0) / SAMPLE_RATE, 0, 1e-5);
  }
}

TEST(Synthesis, FoldsNothingBackFromAboveHalfTheRate) {
  // The ninth harmonic of 5 kHz would come back at 3 kHz, and the seventh at 13 kHz.
  for (const std::string tone : {"wave: saw", "wave: square", "wave: pluck", "wave: sine, fm: {index: 20}"}) {
    // Neither 3000 nor 13000 Hz is a multiple of 5000, so whatever is heard there has been folded
    // back.
    const Recording sound = Synthesize("{pitch: 5000, length: 0.3, " + tone + "}");
    EXPECT_LT(std::max(sound.LevelAt(3000), sound.LevelAt(13000)), sound.Peak() - 80) << tone;
  }
}

TEST(Synthesis, SweepsFiltersAndModulates) {
  const Recording sweep = Synthesize("{wave: sine, pitch: [2000, 500], sweep: 0.4, length: 0.6}");
  // The sweep is even in octaves, not in hertz: halfway from 2000 to 500 it is at 1000, where a
  // linear sweep would be at 1250.
  EXPECT_NEAR(sweep.Part(0.195, 0.205).LevelAt(1000), sweep.Peak(), 0.5);
  EXPECT_NEAR(sweep.Part(0.4, 0.6).LevelAt(500), sweep.Peak(), 0.5);

  // Harmonics 1 and 4 start equally strong at 500 and 2000 Hz, so the tilt is the filter's alone.
  // A second-order lowpass at 500 loses 3 dB there and 24.1 dB two octaves higher, which makes
  // -21.1; the highpass mirrors that.
  const std::pair<std::string, float> cases[] = {
      {"", 0}, {"lowpass: 500", -21.1f}, {"highpass: 2000", 21.1f}, {"bandpass: 500, resonance: 4", -23.5f}};
  for (const auto& [filter, tilt] : cases) {
    const Recording sound = Synthesize("{harmonics: [1, 0, 0, 1], pitch: 500, loop: 0.2, " + filter + "}");
    EXPECT_NEAR(sound.LevelAt(2000) - sound.LevelAt(500), tilt, 0.3) << filter;
  }
  // At an index of 2.405, FM leaves nothing of the carrier.
  const Recording fm = Synthesize("{wave: sine, pitch: 2000, fm: {ratio: 0.1, index: 2.405}, loop: 0.2}");
  // The modulator runs at 0.1 x 2000 = 200 Hz, so the nearest sideband lies at 2200.
  EXPECT_LT(fm.LevelAt(2000), fm.LevelAt(2200) - 40);
}

TEST(Synthesis, AddsEchoesAndReverb) {
  const Recording echo = Synthesize("{wave: wood, decay: 0.1, echo: {delay: 0.2, level: -6, feedback: 0.1}}");
  // With a decay of 0.1 s the direct sound has died away before the first echo at 0.2 s. The
  // second echo at 0.4 s is lower by the feedback of 0.1, which is 20 dB, so it has -26.
  EXPECT_NEAR(echo.Part(0.2, 0.3).Peak() - echo.Peak(), -6, 0.2);
  EXPECT_NEAR(echo.Part(0.4, 0.5).Peak() - echo.Peak(), -26, 0.2);
  const Recording room = Synthesize("{wave: noise, lowpass: 1000, decay: 0.1, reverb: {time: 2, level: 0}}");
  // A reverb time of 2 s means 30 dB less each second, and the two parts are 1 s apart. The
  // tolerance is wide because noise varies.
  EXPECT_NEAR(room.Part(1.2, 1.4).Peak() - room.Part(0.2, 0.4).Peak(), -30, 5);
}

TEST(Synthesis, PlaysNotesAndPatternsOnSharedInstruments) {
  // At a tempo of 300 a beat lasts 0.2 s, and two bars of 3 beats make the loop of 1.2 s. The
  // pattern is half a beat of A4 and half a beat of rest; +12 raises it an octave and *2 plays it
  // twice. The instrument's own five variants don't carry over, so one sound is built.
  const std::vector<Sound> built = SynthesizeAll(R"(
stereo: true
loop: true
tempo: 300
bar: 3
patterns: {call: "A4:1/2 -:0.5"}
layers:
  - {use: instruments/beep.sound, pan: -1, notes: "$call $call+12*2 | A3+E5:2 A4? |"}
)");
  ASSERT_EQ(built.size(), 1u);
  const Recording left = ChannelOf(built[0]);
  EXPECT_DOUBLE_EQ(left.Seconds(), 1.2);
  const float full = left.Part(0, 0.1).LevelAt(440);
  const struct {
    double Time, Frequency;
    float Level;
  } notes[] = {{0, 440, 0}, {0.2, 880, 0}, {0.4, 880, 0}, {0.9, 220, 0}, {0.9, 659.26, 0}, {1.05, 440, -7}};
  // The chord starts at beat 3, or 0.6 s, and lasts 2 beats, so both its notes must still sound at
  // 0.9 s. The note marked with a question mark is expected about 7 dB softer.
  for (const auto& note : notes) {
    EXPECT_NEAR(left.Part(note.Time, note.Time + 0.1).LevelAt(note.Frequency), full + note.Level, 2.1) << note.Time;
  }
  EXPECT_LT(left.Part(0.15, 0.2).Peak(), full - 60);
  EXPECT_LT(ChannelOf(built[0], 1).Peak(), INAUDIBLE);
}

TEST(Synthesis, LoopsWithoutASeam) {
  // These pitches and rates don't fit a loop of 0.5 s by themselves: 123.4 Hz would make 61.7
  // periods. The last layer starts at 0.4 s and rings far beyond the end.
  for (const std::string layer : {
           "wave: sine, pitch: 123.4, vibrato: {rate: 3.3, depth: 2}, tremolo: {rate: 7.7, depth: 0.8}, detune: 30",
           "wave: sine, pitch: 77.7, fm: {ratio: 1.41, index: 2}",
           "wave: noise, lowpass: 100",
           "wave: sine, pitch: 111, at: 0.4, decay: 2, reverb: {time: 3}",
       }) {
    const Recording loop = Synthesize("{loop: 0.5, " + layer + "}");
    EXPECT_EQ(loop.Seconds(), 0.5);
    EXPECT_LE(std::abs(loop.Values.front() - loop.Values.back()), loop.LargestStep()) << layer;
    // What rings past the end has to be carried over to the start, so the first 0.02 s can't be
    // near silence.
    EXPECT_GT(loop.Part(0, 0.02).Peak(), loop.Peak() - 20) << layer;
  }
}

TEST(Synthesis, MakesVariantsThatDifferButTheSameBytesEachTime) {
  const std::string recipe = "{wave: metal, pitch: 1000, variants: 3, vary: 12, repeat: {count: 3, scatter: 1}}";
  // Scattered repeats must come out alike on each build, down to the byte.
  EXPECT_TRUE(WithRecipe(recipe, BuildSound) == WithRecipe(recipe, BuildSound));
  const std::vector<Sound> variants = SynthesizeAll(recipe);
  ASSERT_EQ(variants.size(), 3u);
  // Varying by 12 semitones takes the second variant up an octave to 2000 Hz and the third down to
  // 500 Hz.
  EXPECT_GT(ChannelOf(variants[1]).LevelAt(2000), ChannelOf(variants[0]).LevelAt(2000) + 20);
  EXPECT_GT(ChannelOf(variants[2]).LevelAt(500), ChannelOf(variants[0]).LevelAt(500) + 20);
}

TEST(Synthesis, NamesFileAndLineOfMistakes) {
  // Each recipe is paired with a part of the message it must cause. Where a line number is given,
  // the mistake stands on that line of the recipe. In the bar example, the second bar holds only
  // E4, so it ends after 1 of 2 beats.
  const std::pair<const char*, const char*> cases[] = {
      {"wave: sine\ndecai: 1", "test.sound:2: this kind of layer has no field 'decai'"},
      {"wave: sine\nreverb: {tme: 1}", "test.sound:2: 'reverb' has no field 'tme'"},
      {"layers: []\ndecay: 1", "no field 'decay'"},
      {"wave: saw\nfm: {index: 1}", "no field 'fm'"},
      {"use: instruments/bad.sound", "bad.sound:2:"},
      {"use: nothing.sound", "there is no file"},
      {"layers: [{use: test.sound}]", "does a file use itself?"},
      {"pitch: 100", "a layer needs"},
      {"wave: sinus", "test.sound:1:"},
      {"{wave: sine, pitch: 30000}", "'pitch' expects a number from 10 to 20000"},
      {"{wave: sine, notes: C4 H4}", "'H4' is no note"},
      {"{wave: sine, notes: 'C4:1/0'}", "is no note"},
      {"{wave: sine, notes: $a}", "'$a' is no note"},
      {"{wave: sine, patterns: {a: C4 $a}, notes: $a}", "'$a' contains itself"},
      {"{wave: sine, bar: 2, notes: C4 D4 | E4 |}", "1 beats into bar 2"},
      {"{wave: sine, loop: true}", "needs a number of seconds"},
      {"{wave: sine, notes: '-'}", "the sound is silent"},
      {"wave: wood\ndecay: 0.02\nloudness: -10", "test.sound:3: the sound would clip"},
  };
  for (const auto& [recipe, mistake] : cases) {
    const std::string text = recipe;
    EXPECT_THAT([&] { SynthesizeAll(text); }, testing::ThrowsMessage<SourceError>(testing::HasSubstr(mistake)));
  }
}

}  // namespace
}  // namespace game
