// Sounds as the content holds them: in Ogg Opus, which any player of sounds can play. A file holds the variants of a
// sound one after another, as a chain of streams.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/sound.h"

struct OggOpusFile;

namespace game {

struct OpusFileCloser {
  void operator()(OggOpusFile* file) const;
};
using OpusFile = std::unique_ptr<OggOpusFile, OpusFileCloser>;

/// Each is mono or stereo. A loop is stored with a little of what comes before and after it, so that it
/// can go round without a gap.
std::string StoreSounds(const std::vector<Sound>& variants, bool areLoops);

/// One variant of a sound, still compressed.
class StoredSound {
 public:
  /// Returns at least one variant, and no empty one. Throws if the file is damaged.
  static std::vector<std::shared_ptr<const StoredSound>> ReadAll(std::string file);

  int Channels() const { return channels_; }
  int SampleCount() const { return sampleCount_; }

 private:
  friend class SoundReader;

  std::shared_ptr<const std::string> file_;
  int64_t start_ = 0;  // in samples of the whole file
  int sampleCount_ = 0;
  int channels_ = 1;
};

/// Decodes a sound piece by piece.
class SoundReader {
 public:
  explicit SoundReader(std::shared_ptr<const StoredSound> sound, int sample = 0);

  /// The next samples. There are fewer at the sound's end, and none after it. What is damaged is silent.
  Sound Read(int sampleCount);
  void Seek(int sample);

 private:
  std::shared_ptr<const StoredSound> sound_;
  OpusFile file_;
  int position_ = 0;
};

}  // namespace game
