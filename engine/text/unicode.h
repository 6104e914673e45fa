// Helpers for UTF-8 texts. All of them accept invalid UTF-8, and read it as replacement characters.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace game {

inline constexpr char32_t REPLACEMENT_CHARACTER = 0xFFFD;

/// Reads the code point at the offset, which must be inside the text, and moves the offset past it.
char32_t ReadCodePoint(std::string_view text, size_t* offset);
/// The same for valid UTF-16.
char32_t ReadCodePoint(std::u16string_view text, size_t* offset);
void AppendUtf8(std::string* text, char32_t codePoint);
void AppendUtf16(std::u16string* text, char32_t codePoint);

/// The length by which names and chat messages are limited. Most emoji count as two.
size_t CountUtf16Units(std::string_view text);

/// By the rules of a language such as "tr", or by the rules that most languages share. The length may change.
std::string ToUpperCase(std::string_view text, const std::string& language = "");

}  // namespace game
