/*
 * Joins the variants of a sound into one WAV file and splits such a file again. EncodeWav puts all
 * samples into one data chunk and notes in a cue chunk where each variant starts. DecodeWav adds
 * the start and the end of the data to those places and cuts between neighbours. The structs are
 * copied as raw bytes, so their layout is that of the file.
 */
#include "engine/audio/wav.h"

#include <bit>
#include <cstring>
#include <stdexcept>

namespace game {
namespace {

static_assert(std::endian::native == std::endian::little, "WAV files are copied without swapping bytes");

// These 16 bytes have no padding between them. The order and the types of the members must stay as
// they are.
struct WavFormat {
  uint16_t Encoding = 1;  // plain integers
  uint16_t Channels = 0;
  uint32_t SampleRate = 0;
  uint32_t BytesPerSecond = 0;
  uint16_t BytesPerSample = 0;
  uint16_t Bits = 16;
};

// Takes 24 bytes in the file. DecodeWav relies on Sample alone for the start of a variant.
struct WavCue {
  uint32_t Id = 0;
  uint32_t Position = 0;
  char Chunk[4] = {'d', 'a', 't', 'a'};
  uint32_t ChunkStart = 0;
  uint32_t BlockStart = 0;
  uint32_t Sample = 0;
};

[[noreturn]] void FailWav() { throw std::runtime_error("[Wav] The file is damaged, or not 16-bit mono or stereo."); }

template <class T>
std::string ToWavBytes(const T& value) {
  return {reinterpret_cast<const char*>(&value), sizeof value};
}

template <class T>
T FromWavBytes(std::string_view bytes, size_t offset = 0) {
  // An empty view fails here too, so a missing chunk needs no check of its own where a struct is
  // read from it.
  if (offset + sizeof(T) > bytes.size()) FailWav();
  T value;
  std::memcpy(&value, bytes.data() + offset, sizeof value);
  return value;
}

// The name must have four characters. The size leaves out these eight bytes of header.
std::string MakeWavChunkHeader(const char* name, size_t size) { return name + ToWavBytes(static_cast<uint32_t>(size)); }

/// The content of the first chunk of that name. Empty if there is none.
std::string_view FindWavChunk(std::string_view chunks, std::string_view name) {
  for (size_t offset = 0; offset < chunks.size();) {
    const size_t size = FromWavBytes<uint32_t>(chunks, offset + 4);
    // The read above has proved that eight bytes are left, so the subtraction can't wrap below
    // zero.
    if (size > chunks.size() - offset - 8) FailWav();
    if (chunks.substr(offset, 4) == name) return chunks.substr(offset + 8, size);
    // Chunks start at even offsets: after a content of 5 bytes, the next one is 8 + 5 + 1 = 14
    // bytes further on.
    offset += 8 + size + size % 2;
  }
  return {};
}

}  // namespace

std::string EncodeWav(const std::vector<Sound>& variants) {
  WavFormat format;
  // Throws if there are no variants, before anything is read from the first.
  format.Channels = static_cast<uint16_t>(variants.at(0).Channels);
  format.SampleRate = static_cast<uint32_t>(variants[0].SampleRate);
  format.BytesPerSample = static_cast<uint16_t>(2 * format.Channels);
  format.BytesPerSecond = format.SampleRate * format.BytesPerSample;

  std::string cues = ToWavBytes(static_cast<uint32_t>(variants.size()));
  size_t dataSize = 0;
  WavCue cue;
  for (const Sound& variant : variants) {
    ++cue.Id;
    // Counted in samples of all channels together: 4000 bytes of stereo before a variant make
    // position 1000.
    cue.Position = cue.Sample = static_cast<uint32_t>(dataSize / format.BytesPerSample);
    cues += ToWavBytes(cue);
    dataSize += 2 * variant.Values.size();
  }
  const std::string head = "WAVE" + MakeWavChunkHeader("fmt ", sizeof format) + ToWavBytes(format) +
                           MakeWavChunkHeader("cue ", cues.size()) + cues + MakeWavChunkHeader("data", dataSize);
  // The outer size covers everything after it, including the samples that are appended below. All
  // chunks have even sizes, so no padding is needed.
  std::string file = MakeWavChunkHeader("RIFF", head.size() + dataSize) + head;
  for (const Sound& variant : variants) {
    file.append(reinterpret_cast<const char*>(variant.Values.data()), 2 * variant.Values.size());
  }
  return file;
}

std::vector<Sound> DecodeWav(std::string_view bytes) {
  std::string_view chunks = FindWavChunk(bytes, "RIFF");
  if (!chunks.starts_with("WAVE")) FailWav();
  chunks.remove_prefix(4);
  const auto format = FromWavBytes<WavFormat>(FindWavChunk(chunks, "fmt "));
  if (format.Encoding != 1 || format.Bits != 16 || format.Channels < 1 || format.Channels > 2 ||
      format.SampleRate < 8000 || format.SampleRate > 192000) {
    FailWav();
  }
  const std::string_view data = FindWavChunk(chunks, "data");
  const size_t sampleSize = size_t{2} * format.Channels;

  // The first variant starts at 0 even without any cue, so a plain WAV file gives one variant.
  // Cues at 0 are skipped below, as they would add an empty one.
  std::vector<size_t> bounds = {0};
  const std::string_view cues = FindWavChunk(chunks, "cue ");
  // The first four bytes are the number of cues. The size of the chunk is relied on instead.
  for (size_t offset = 4; offset < cues.size(); offset += sizeof(WavCue)) {
    if (const size_t start = FromWavBytes<WavCue>(cues, offset).Sample; start > 0) bounds.push_back(start);
  }
  bounds.push_back(data.size() / sampleSize);

  std::vector<Sound> variants;
  for (size_t i = 1; i < bounds.size(); ++i) {
    // Bounds must rise, so cues out of order, repeated or past the end fail, and so does a file
    // without samples. Bounds of 0, 1000, 2500 and 4000 give variants of 1000, 1500 and 1500.
    if (bounds[i] <= bounds[i - 1] || bounds[i] > bounds.back()) FailWav();
    Sound& variant = variants.emplace_back(Sound{static_cast<int>(format.SampleRate), format.Channels, {}});
    variant.Values.resize((bounds[i] - bounds[i - 1]) * format.Channels);
    std::memcpy(variant.Values.data(), data.data() + bounds[i - 1] * sampleSize, 2 * variant.Values.size());
  }
  return variants;
}

}  // namespace game
