/*
 * Packs the variants of a sound into one chained Ogg Opus file and reads them back. `StoreSounds`
 * appends one stream for each variant. `ReadAll` makes a `StoredSound` of each stream, which
 * shares the bytes and knows where its part begins, and a `SoundReader` decodes that part piece by
 * piece. A loop is stored with extra sound on both sides, whose length goes into a tag, so that
 * reading can leave it out again.
 */
#include "engine/audio/stored_sound.h"

#include <opusenc.h>
#include <opusfile.h>

#include <algorithm>
#include <charconv>
#include <cstring>
#include <stdexcept>
#include <utility>

namespace game {
namespace {

constexpr int BITS_PER_SECOND = 64000;  // for each channel
/// After a jump, the decoder needs 80 ms until it is exact.
constexpr int LOOP_SURROUNDINGS = SAMPLE_RATE * 80 / 1000;
constexpr const char* SURROUNDINGS_TAG = "LOOP_SURROUNDINGS";

struct CommentsDeleter {
  void operator()(OggOpusComments* comments) const { ope_comments_destroy(comments); }
};
struct EncoderDeleter {
  void operator()(OggOpusEnc* encoder) const { ope_encoder_destroy(encoder); }
};

void CheckEncoder(int result) {
  if (result != OPE_OK) throw std::runtime_error(std::string("[StoredSound] ") + ope_strerror(result));
}

[[noreturn]] void FailStoredSound() { throw std::runtime_error("[StoredSound] The file is damaged."); }

// Puts the loop's end before it and its beginning after it, so that after a jump to its first
// sample the decoder settles on the right sound. A mono loop of 5000 samples starts at 5000 - 3840
// = 1160 and becomes 12680 long. A loop shorter than the surroundings goes round several times. It
// must not be empty, as its length is the divisor.
std::vector<int16_t> SurroundLoop(const Sound& sound) {
  const auto channels = static_cast<size_t>(sound.Channels);
  const size_t period = sound.Values.size();
  const size_t surroundings = LOOP_SURROUNDINGS * channels;
  std::vector<int16_t> values(period + 2 * surroundings);
  size_t from = (period - surroundings % period) % period;
  for (int16_t& value : values) {
    value = sound.Values[from];
    from = (from + 1) % period;
  }
  return values;
}

void StoreVariant(const Sound& sound, bool isLoop, int number, std::string* file) {
  const std::unique_ptr<OggOpusComments, CommentsDeleter> comments(ope_comments_create());
  if (isLoop) ope_comments_add(comments.get(), SURROUNDINGS_TAG, std::to_string(LOOP_SURROUNDINGS).c_str());
  OpusEncCallbacks callbacks;
  callbacks.write = [](void* target, const unsigned char* bytes, opus_int32 size) {
    static_cast<std::string*>(target)->append(reinterpret_cast<const char*>(bytes), static_cast<size_t>(size));
    return 0;
  };
  callbacks.close = [](void*) { return 0; };
  int error = OPE_OK;
  const std::unique_ptr<OggOpusEnc, EncoderDeleter> encoder(
      ope_encoder_create_callbacks(&callbacks, file, comments.get(), SAMPLE_RATE, sound.Channels, 0, &error));
  CheckEncoder(error);
  CheckEncoder(ope_encoder_ctl(encoder.get(), OPUS_SET_BITRATE(BITS_PER_SECOND * sound.Channels)));
  CheckEncoder(ope_encoder_ctl(encoder.get(), OPE_SET_COMMENT_PADDING(0)));
  // The streams of a chain need different numbers. Without one it would be random, and the same content change its
  // hash.
  CheckEncoder(ope_encoder_ctl(encoder.get(), OPE_SET_SERIALNO(number)));
  const std::vector<int16_t>& values = isLoop ? SurroundLoop(sound) : sound.Values;
  CheckEncoder(ope_encoder_write(encoder.get(), values.data(), static_cast<int>(values.size()) / sound.Channels));
  // Writes out what the encoder still holds and ends the stream.
  CheckEncoder(ope_encoder_drain(encoder.get()));
}

// The opened file reads from the string without copying it, so the string must outlive it.
OpusFile OpenStoredSound(const std::string& file) {
  return OpusFile(op_open_memory(reinterpret_cast<const unsigned char*>(file.data()), file.size(), nullptr));
}

int ReadSurroundings(const OggOpusFile* file, int variant) {
  const char* text = opus_tags_query(op_tags(file, variant), SURROUNDINGS_TAG, 0);
  int samples = 0;
  // Without a tag, or with one that is no number, this stays 0.
  if (text) std::from_chars(text, text + std::strlen(text), samples);
  return samples;
}

}  // namespace

std::string StoreSounds(const std::vector<Sound>& variants, bool areLoops) {
  std::string file;
  for (int number = 1; const Sound& variant : variants) StoreVariant(variant, areLoops, number++, &file);
  return file;
}

std::vector<std::shared_ptr<const StoredSound>> StoredSound::ReadAll(std::string bytes) {
  const auto shared = std::make_shared<const std::string>(std::move(bytes));
  const OpusFile file = OpenStoredSound(*shared);
  if (!file) FailStoredSound();
  std::vector<std::shared_ptr<const StoredSound>> variants;
  int64_t start = 0;
  for (int i = 0; i < op_link_count(file.get()); ++i) {
    const int64_t length = op_pcm_total(file.get(), i);
    const int surroundings = ReadSurroundings(file.get(), i);
    StoredSound variant;
    variant.file_ = shared;
    // Seeking counts through the whole chain, so the place of a variant includes the streams
    // before it.
    variant.start_ = start + surroundings;
    variant.channels_ = op_channel_count(file.get(), i);
    // A negative `length` is an error code of opusfile, and is caught by the third test.
    if (variant.channels_ > 2 || surroundings < 0 || length <= 2 * int64_t{surroundings} || length > INT32_MAX) {
      FailStoredSound();
    }
    variant.sampleCount_ = static_cast<int>(length - 2 * surroundings);
    variants.push_back(std::make_shared<const StoredSound>(std::move(variant)));
    start += length;
  }
  return variants;
}

void OpusFileCloser::operator()(OggOpusFile* file) const { op_free(file); }

SoundReader::SoundReader(std::shared_ptr<const StoredSound> sound, int sample)
    : sound_(std::move(sound)), file_(OpenStoredSound(*sound_->file_)) {
  Seek(sample);
}

Sound SoundReader::Read(int sampleCount) {
  const int channels = sound_->Channels();
  // It stops at the variant's end, before the surroundings or the next stream: at 4800 of 5000, a
  // request for 960 gives 200.
  sampleCount = std::min(sampleCount, sound_->SampleCount() - position_);
  Sound read{channels, std::vector<int16_t>(static_cast<size_t>(sampleCount * channels))};
  for (int done = 0; done < sampleCount;) {
    const int samples =
        op_read(file_.get(), read.Values.data() + done * channels, (sampleCount - done) * channels, nullptr);
    // After a gap in the data it goes on. On another error or at the end, the rest stays silent,
    // yet `position_` still moves by the full count.
    if (samples <= 0 && samples != OP_HOLE) break;
    done += std::max(samples, 0);
  }
  position_ += sampleCount;
  return read;
}

void SoundReader::Seek(int sample) {
  position_ = sample;
  op_pcm_seek(file_.get(), sound_->start_ + sample);
}

}  // namespace game
