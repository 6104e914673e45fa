#include "engine/text/unicode.h"

#include <unicode/locid.h>
#include <unicode/ubrk.h>
#include <unicode/unistr.h>
#include <unicode/utext.h>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <cstdint>
#include <stdexcept>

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

std::string ToValidUtf8(std::string_view text) {
  std::string valid;
  for (size_t offset = 0; offset < text.size();) AppendUtf8(&valid, ReadCodePoint(text, &offset));
  return valid;
}

char32_t ReplaceControl(char32_t c) {
  if (c == '\n' || c == 0x85 || c == 0x2028 || c == 0x2029) return '\n';
  if (c == '\t') return ' ';
  return c < ' ' || (c >= 0x7F && c < 0xA0) ? 0 : c;
}

size_t CountUtf16Units(std::string_view text) {
  size_t count = 0;
  for (size_t offset = 0; offset < text.size();) count += U_IS_BMP(ReadCodePoint(text, &offset)) ? 1u : 2u;
  return count;
}

TextBoundaries::TextBoundaries(std::string_view text, Of kind) : offsets_{0} {
  UErrorCode status = U_ZERO_ERROR;
  const icu::LocalUTextPointer utf8(utext_openUTF8(nullptr, text.data(), static_cast<int64_t>(text.size()), &status));
  const icu::LocalUBreakIteratorPointer breaks(
      ubrk_open(kind == Of::Words ? UBRK_WORD : UBRK_CHARACTER, "", nullptr, 0, &status));
  if (U_SUCCESS(status)) ubrk_setUText(breaks.getAlias(), utf8.getAlias(), &status);
  if (U_FAILURE(status)) throw std::runtime_error(std::string("[TextBoundaries] ICU failed: ") + u_errorName(status));
  for (int32_t next = ubrk_next(breaks.getAlias()); next != UBRK_DONE; next = ubrk_next(breaks.getAlias())) {
    offsets_.push_back(static_cast<size_t>(next));
  }
}

size_t TextBoundaries::Before(size_t offset) const {
  return offset == 0 ? 0 : *std::prev(std::ranges::lower_bound(offsets_, offset));
}

size_t TextBoundaries::After(size_t offset) const {
  return offset >= offsets_.back() ? offsets_.back() : *std::ranges::upper_bound(offsets_, offset);
}

std::string ToUpperCase(std::string_view text, const std::string& language) {
  std::string upper;
  icu::UnicodeString::fromUTF8(text).toUpper(icu::Locale(language.c_str())).toUTF8String(upper);
  return upper;
}

}  // namespace game
