// Messages travel in frames: the payload's length as four big-endian bytes, then the payload.
#pragma once

#include <cstddef>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

namespace game {

inline constexpr size_t PACKET_HEADER_SIZE = 4;
/// No server sends a larger payload.
inline constexpr size_t MAX_PAYLOAD_SIZE = size_t{16} << 20;

std::string MakeFrame(std::string_view payload);

/// Thrown for a frame with an invalid length. The rest of the stream can't be read.
class FrameError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// Splits a byte stream into payloads. It allocates only for bytes that have arrived, whatever length a frame claims.
class FrameReader {
 public:
  void Append(std::string_view bytes);
  /// The next payload, or nullopt until all of it has arrived. Throws `FrameError` as soon as a frame announces a
  /// length of 0 or above `maxSize`.
  std::optional<std::string> Next(size_t maxSize = MAX_PAYLOAD_SIZE);
  /// The number of bytes that `Next` hasn't returned yet.
  size_t Buffered() const { return buffer_.size() - start_; }
  /// Discards those bytes and frees their memory.
  void Clear();

 private:
  std::string buffer_;
  size_t start_ = 0;
};

}  // namespace game
