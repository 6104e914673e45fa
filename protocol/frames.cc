#include "protocol/frames.h"

#include <fmt/format.h>

#include <cstdint>

namespace game {

std::string MakeFrame(std::string_view payload) {
  std::string frame;
  frame.reserve(PACKET_HEADER_SIZE + payload.size());
  for (const int shift : {24, 16, 8, 0}) frame.push_back(static_cast<char>(payload.size() >> shift & 0xFF));
  frame.append(payload);
  return frame;
}

void FrameReader::Append(std::string_view bytes) { buffer_.append(bytes); }

std::optional<std::string> FrameReader::Next(size_t maxSize) {
  if (Buffered() < PACKET_HEADER_SIZE) return std::nullopt;
  size_t length = 0;
  for (size_t i = 0; i < PACKET_HEADER_SIZE; ++i) length = length << 8 | static_cast<uint8_t>(buffer_[start_ + i]);
  if (length == 0 || length > maxSize) throw FrameError(fmt::format("[FrameReader] Invalid frame length {}", length));
  if (Buffered() < PACKET_HEADER_SIZE + length) return std::nullopt;

  std::string payload = buffer_.substr(start_ + PACKET_HEADER_SIZE, length);
  start_ += PACKET_HEADER_SIZE + length;
  // Moving the rest only when it is the smaller half keeps the total work linear.
  if (start_ >= Buffered()) {
    buffer_.substr(start_).swap(buffer_);
    start_ = 0;
  }
  return payload;
}

void FrameReader::Clear() {
  std::string().swap(buffer_);
  start_ = 0;
}

}  // namespace game
