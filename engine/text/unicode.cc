#include "engine/text/unicode.h"

#include <unicode/locid.h>
#include <unicode/unistr.h>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

#include <cstdint>

namespace game {

char32_t ReadCodePoint(std::string_view text, size_t* offset) {
  UChar32 codePoint;
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wconversion"  // inside ICU's macro
  U8_NEXT_OR_FFFD(reinterpret_cast<const uint8_t*>(text.data()), *offset, text.size(), codePoint);
#pragma GCC diagnostic pop
  return static_cast<char32_t>(codePoint);
}

char32_t ReadCodePoint(std::u16string_view text, size_t* offset) {
  const char16_t first = text[(*offset)++];
  if (!U16_IS_LEAD(first)) return first;
  return static_cast<char32_t>(U16_GET_SUPPLEMENTARY(first, text[(*offset)++]));
}

void AppendUtf8(std::string* text, char32_t codePoint) {
  if (codePoint > 0x10FFFF || U_IS_SURROGATE(codePoint)) codePoint = REPLACEMENT_CHARACTER;
  uint8_t bytes[U8_MAX_LENGTH];
  size_t length = 0;
  U8_APPEND_UNSAFE(bytes, length, codePoint);
  text->append(bytes, bytes + length);
}

void AppendUtf16(std::u16string* text, char32_t codePoint) {
  if (U_IS_BMP(codePoint)) {
    text->push_back(static_cast<char16_t>(codePoint));
  } else {
    text->append({U16_LEAD(codePoint), U16_TRAIL(codePoint)});
  }
}

size_t CountUtf16Units(std::string_view text) {
  size_t count = 0;
  for (size_t offset = 0; offset < text.size();) count += U_IS_BMP(ReadCodePoint(text, &offset)) ? 1u : 2u;
  return count;
}

std::string ToUpperCase(std::string_view text, const std::string& language) {
  std::string upper;
  icu::UnicodeString::fromUTF8(text).toUpper(icu::Locale(language.c_str())).toUTF8String(upper);
  return upper;
}

}  // namespace game
