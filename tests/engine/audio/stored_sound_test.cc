/*
 * Stores sounds made from sine tones with StoreSounds, reads them back with StoredSound::ReadAll
 * and compares what SoundReader decodes with the source. ReadAll returns one StoredSound for each
 * stored variant, and Decode runs a fresh reader over its full length. Storage is lossy, so the
 * tests compare levels or allow a tolerance, while lengths must match exactly. The last test feeds
 * in cut and altered bytes.
 */
#include "engine/audio/stored_sound.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "tests/engine/audio/measures.h"

namespace game {
namespace {

// Each channel gets its own multiple of the frequency, so swapped or mixed channels show up: at
// 1000 Hz, two channels hold 1000 and 2000 Hz. Values are interleaved by channel.
Sound MakeSine(double frequency, size_t sampleCount, int channels = 1) {
  Sound sound{channels, {}};
  for (size_t i = 0; i < sampleCount; ++i) {
    for (int channel = 0; channel < channels; ++channel) {
      const double angle = 2 * std::numbers::pi * frequency * (channel + 1) * static_cast<double>(i) / SAMPLE_RATE;
      sound.Values.push_back(static_cast<int16_t>(8000 * std::sin(angle)));
    }
  }
  return sound;
}

Sound Decode(const std::shared_ptr<const StoredSound>& sound) { return SoundReader(sound).Read(sound->SampleCount()); }

Recording RecordingOf(const Sound& sound, size_t channel = 0) {
  return Recording::Of(sound.Values, channel, static_cast<size_t>(sound.Channels), 32767);
}

TEST(StoredSounds, KeepTheirVariantsLengthsAndChannels) {
  const std::vector<std::pair<double, size_t>> tones = {{1000, 30001}, {500, 700}, {2000, 12345}};
  std::vector<Sound> sounds;
  for (const auto& [frequency, length] : tones) sounds.push_back(MakeSine(frequency, length, 2));
  const auto variants = StoredSound::ReadAll(StoreSounds(sounds, false));
  ASSERT_EQ(variants.size(), sounds.size());
  for (size_t i = 0; i < sounds.size(); ++i) {
    const Sound decoded = Decode(variants[i]);
    ASSERT_EQ(decoded.Values.size(), sounds[i].Values.size());
    const auto levelOf = [&](const Sound& sound, size_t channel) {
      return RecordingOf(sound, channel).LevelAt(tones[i].first * (channel == 0 ? 1 : 2));
    };
    EXPECT_NEAR(levelOf(decoded, 0), levelOf(sounds[i], 0), 0.3);
    EXPECT_NEAR(levelOf(decoded, 1), levelOf(sounds[i], 1), 0.3);
  }
}

TEST(StoredSounds, LoopWithoutASeam) {
  for (const auto& [frequency, length] : {std::pair(100.0, 480u), {100.0, 24000u}, {2500.0, 30000u}}) {
    const auto loop = StoredSound::ReadAll(StoreSounds({MakeSine(frequency, length)}, true)).at(0);
    ASSERT_EQ(loop->SampleCount(), static_cast<int>(length));
    const Recording heard = RecordingOf(Decode(loop));
    // The step from the last sample back to the first is held to about the size of a step inside
    // the tone, because even a perfect loop of a sine moves between neighbours.
    EXPECT_LT(std::abs(heard.Values.front() - heard.Values.back()), 1.1 * heard.LargestStep()) << frequency;
  }
}

TEST(StoredSounds, AreReadFromAnySampleAndInPieces) {
  const auto sound = StoredSound::ReadAll(StoreSounds({MakeSine(50, 99000), MakeSine(300, 99000)}, false)).at(1);
  const Sound whole = Decode(sound);
  SoundReader reader(sound);
  // Jumps forward, forward again and back to near the start. From 90000, the first read leaves
  // 99000 - 90000 - 5000 = 4000 samples, so the second one comes back short.
  for (const int sample : {54321, 90000, 7}) {
    reader.Seek(sample);
    reader.Read(5000);  // after a jump, the level needs a moment to be exact
    const Sound read = reader.Read(5000);
    ASSERT_EQ(read.SampleCount(), std::min(5000, 99000 - sample - 5000));
    for (size_t i = 0; i < read.Values.size(); ++i) {
      ASSERT_NEAR(read.Values[i], whole.Values[static_cast<size_t>(sample) + 5000 + i], 50) << sample << " + " << i;
    }
  }
  reader.Seek(99000);
  EXPECT_THAT(reader.Read(10).Values, testing::IsEmpty());
}

TEST(StoredSounds, AreRefusedOrReadSafelyWhenDamaged) {
  const std::string file = StoreSounds({MakeSine(1000, 3000, 2), MakeSine(1000, 900, 2)}, false);
  EXPECT_THROW(StoredSound::ReadAll(""), std::runtime_error);
  for (size_t i = 0; i < file.size(); i += 7) {
    std::string damaged = file;
    damaged[i] = static_cast<char>(~damaged[i]);
    // Cut or altered bytes may be refused with a runtime_error. If they are accepted, the decoded
    // length must still equal the stated one; another type of exception fails the test.
    for (const std::string& bytes : {file.substr(0, i), damaged}) {
      try {
        for (const auto& sound : StoredSound::ReadAll(bytes)) {
          EXPECT_EQ(Decode(sound).SampleCount(), sound->SampleCount());
        }
      } catch (const std::runtime_error&) {
      }
    }
  }
}

}  // namespace
}  // namespace game
