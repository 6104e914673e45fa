/*
 * Turns arbitrary bytes into text free of spaces and line breaks, and back. Decoding also accepts
 * bare bytes that the encoder would have escaped.
 */
#include "engine/device/percent_encoding.h"

#include <fmt/format.h>

#include <charconv>
#include <cstdint>

namespace game {

std::string PercentEncode(std::string_view bytes) {
  std::string text;
  for (const char c : bytes) {
    const bool isLetter = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
    if (isLetter || (c >= '0' && c <= '9') || c == '-' || c == '.' || c == '_' || c == '~') {
      text += c;
    } else {
      // Without the cast, bytes from 0x80 up would be formatted as negative numbers where char is
      // signed. 0xE9 becomes `%E9`.
      text += fmt::format("%{:02X}", static_cast<uint8_t>(c));
    }
  }
  return text;
}

std::optional<std::string> PercentDecode(std::string_view text) {
  std::string bytes;
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] != '%') {
      bytes += text[i];
      continue;
    }
    const std::string_view digits = text.substr(i + 1, 2);
    uint8_t byte = 0;
    const char* end = std::from_chars(digits.data(), digits.data() + digits.size(), byte, 16).ptr;
    // `%4G` stops after one digit, and a `%` at the very end has none.
    if (end - digits.data() != 2) return std::nullopt;
    bytes += static_cast<char>(byte);
    i += 2;
  }
  return bytes;
}

}  // namespace game
