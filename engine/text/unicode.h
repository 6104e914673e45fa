// Helpers for UTF-8 texts. All of them accept invalid UTF-8, and read it as replacement characters.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace game {

inline constexpr char32_t REPLACEMENT_CHARACTER = 0xFFFD;

/// Reads the code point at the offset, which must be inside the text, and moves the offset past it.
char32_t ReadCodePoint(std::string_view text, size_t* offset);
/// The same for valid UTF-16.
char32_t ReadCodePoint(std::u16string_view text, size_t* offset);
void AppendUtf8(std::string* text, char32_t codePoint);
void AppendUtf16(std::u16string* text, char32_t codePoint);
/// For texts of the system, which may hold any bytes. Nobody can parse a message with invalid UTF-8.
std::string ToValidUtf8(std::string_view text);

/// Turns all kinds of line break into '\n' and a tab into a space. Returns 0 for other control characters.
char32_t ReplaceControl(char32_t c);

/// The length by which names and chat messages are limited. Most emoji count as two.
size_t CountUtf16Units(std::string_view text);

/// The places in a text, as offsets of bytes, at which characters or words begin and end. A character is what a reader
/// takes for one, such as a letter with its accents. The spaces and signs between words count as words.
class TextBoundaries {
 public:
  enum class Of { Characters, Words };

  TextBoundaries(std::string_view text, Of kind);

  /// The nearest one before or after the offset, or else the start or the end of the text.
  size_t Before(size_t offset) const;
  size_t After(size_t offset) const;
  /// The offset itself if it is one.
  size_t AtOrBefore(size_t offset) const { return Before(offset + 1); }
  size_t AtOrAfter(size_t offset) const { return offset == 0 ? 0 : After(offset - 1); }

 private:
  std::vector<size_t> offsets_;
};

/// By the rules of a language such as "tr", or by the rules that most languages share. The length may change.
std::string ToUpperCase(std::string_view text, const std::string& language = "");

}  // namespace game
