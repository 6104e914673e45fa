#include "protocol/utf16.h"

#include <bit>
#include <cstdint>

namespace game {

std::u16string ToUtf16(std::string_view text) {
  std::u16string units;
  for (size_t i = 0; i < text.size();) {
    const auto first = static_cast<uint8_t>(text[i++]);
    const int length = std::countl_one(first);  // 0 for ASCII
    uint32_t code = first & (0x7Fu >> length);
    for (int more = 1; more < length && i < text.size(); ++more) {
      code = code << 6 | (static_cast<uint8_t>(text[i++]) & 0x3Fu);
    }
    if (code < 0x10000) {
      units.push_back(static_cast<char16_t>(code));
    } else {
      units.push_back(static_cast<char16_t>(0xD800 + ((code - 0x10000) >> 10)));
      units.push_back(static_cast<char16_t>(0xDC00 + (code & 0x3FF)));
    }
  }
  return units;
}

}  // namespace game
