#include "protocol/player_names.h"

#include <unicode/uchar.h>
#include <unicode/unistr.h>
#include <unicode/utf16.h>

#include <algorithm>
#include <string>

#include "protocol/name_word_lists.h"
#include "protocol/utf16.h"

namespace game {
namespace {

using dtos::account::ChangeNameFailed;

bool IsWhiteSpace(char16_t c) {
  return (c >= 0x09 && c <= 0x0D) || (c >= 0x2000 && c <= 0x200A) ||
         std::u16string_view(u" \x85\xA0\u1680\u2028\u2029\u202F\u205F\u3000").find(c) != std::u16string_view::npos;
}

bool IsContinuationByte(char byte) { return (byte & 0xC0) == 0x80; }

bool IsControl(char16_t c) { return c < 0x20 || (c >= 0x7F && c <= 0x9F); }

/// Invisible, but emoji and some scripts need them between their characters.
bool IsJoiner(char16_t c) { return c == 0x200C || c == 0x200D || c == 0xFE0E || c == 0xFE0F; }

constexpr char16_t EMPTY_BRAILLE = 0x2800;

/// Whether the text has a character that shows nothing, or that turns the direction of the text around it.
bool HasHiddenCharacter(std::u16string_view text) {
  for (size_t i = 0; i < text.size(); ++i) {
    const char16_t unit = text[i];
    const bool isPair = U16_IS_LEAD(unit) && i + 1 < text.size();
    const UChar32 c = isPair ? U16_GET_SUPPLEMENTARY(unit, text[++i]) : unit;
    if (unit == EMPTY_BRAILLE) return true;
    if (u_hasBinaryProperty(c, UCHAR_DEFAULT_IGNORABLE_CODE_POINT) && !IsJoiner(unit)) return true;
  }
  return false;
}

/// The allowed word that covers the banned one at that position, or an empty text.
std::string_view FindExcuse(std::string_view text, std::string_view banned, size_t position) {
  for (const std::string_view allowed : ALLOWED_WORDS) {
    const size_t start = text.find(allowed);
    if (start <= position && start + allowed.size() >= position + banned.size()) return allowed;
  }
  return {};
}

bool HasBannedWord(std::string_view lowerCase) {
  return std::ranges::any_of(BANNED_WORDS, [&](std::string_view banned) {
    const size_t position = lowerCase.find(banned);
    if (position == std::string_view::npos) return false;
    const std::string_view excuse = FindExcuse(lowerCase, banned, position);
    if (excuse.empty()) return true;
    const size_t start = lowerCase.find(excuse);
    return HasBannedWord(lowerCase.substr(0, start)) || HasBannedWord(lowerCase.substr(start + excuse.size()));
  });
}

/// The word lists are ASCII, so all other characters can be replaced by the same one.
std::string ToLowerAscii(std::u16string_view text) {
  std::string lower;
  for (const char16_t c : text) {
    if (IsJoiner(c)) continue;  // it would hide a word without changing how it looks
    lower += c > 0x7F ? '?' : static_cast<char>(c >= 'A' && c <= 'Z' ? c - 'A' + 'a' : c);
  }
  return lower;
}

std::optional<ChangeNameFailed::Reason> CheckName(std::string_view name, bool hasChangesLeft, int32_t minLength,
                                                  int32_t maxLength) {
  const std::u16string units = ToUtf16(name);
  if (units.empty() || std::ssize(units) < minLength || std::ssize(units) > maxLength) {
    return ChangeNameFailed::WRONGLENGHT;
  }
  if (!hasChangesLeft) return ChangeNameFailed::ENOUGHTIMES;
  if (ProfanityCheck(name)) return ChangeNameFailed::PROFANITY;
  if (std::ranges::any_of(units, IsControl) || HasHiddenCharacter(units) || IsJoiner(units.front()) ||
      IsWhiteSpace(units.front()) || IsWhiteSpace(units.back()) || !IsVisible(name)) {
    return ChangeNameFailed::UNKNOWN;
  }
  return std::nullopt;
}

}  // namespace

std::optional<ChangeNameFailed::Reason> CheckNameChange(std::string_view name, int32_t timesNameChanged,
                                                        const core::GameConfig& config) {
  return CheckName(name, timesNameChanged < config.namechangesmax(), config.namelengthmin(), config.namelengthmax());
}

bool IsValidName(std::string_view name, const core::GameConfig& config) {
  return IsValidName(name, config.namelengthmin(), config.namelengthmax());
}

bool IsValidName(std::string_view name, int32_t minLength, int32_t maxLength) {
  return !CheckName(name, true, minLength, maxLength);
}

bool IsValidText(std::string_view text) {
  const std::u16string units = ToUtf16(text);
  const auto isForbidden = [](char16_t c) { return IsControl(c) && c != '\n'; };
  return !HasProfanity(text) && !HasHiddenCharacter(units) && std::ranges::none_of(units, isForbidden);
}

bool IsVisible(std::string_view text) {
  constexpr uint32_t INVISIBLE = U_GC_Z_MASK | U_GC_CC_MASK | U_GC_CF_MASK | U_GC_M_MASK;
  const auto units = icu::UnicodeString::fromUTF8({text.data(), static_cast<int32_t>(text.size())});
  for (int32_t i = 0; i < units.length(); i = units.moveIndex32(i, 1)) {
    const UChar32 c = units.char32At(i);
    const bool isHidden = (U_GET_GC_MASK(c) & INVISIBLE) != 0 || c == EMPTY_BRAILLE ||
                          u_hasBinaryProperty(c, UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
    if (!isHidden) return true;
  }
  return false;
}

std::string FoldCase(std::string_view text) {
  std::string folded;
  icu::UnicodeString::fromUTF8({text.data(), static_cast<int32_t>(text.size())}).foldCase().toUTF8String(folded);
  return folded;
}

bool HasProfanity(std::string_view input) { return HasBannedWord(ToLowerAscii(ToUtf16(input))); }

bool ProfanityCheck(std::string_view input) { return HasProfanity(TrimText(input, true, true, true)); }

std::string TrimText(std::string_view input, bool trimStart, bool trimEnd, bool trimMiddle) {
  std::string trimmed;
  size_t lengthWithoutEnd = 0;
  for (size_t start = 0, end = 0; start < input.size(); start = end) {
    for (++end; end < input.size() && IsContinuationByte(input[end]);) ++end;
    const std::string_view character = input.substr(start, end - start);
    const bool isSpace = IsWhiteSpace(ToUtf16(character).front());
    if (isSpace && (trimMiddle || (trimStart && trimmed.empty()))) continue;
    trimmed += character;
    if (!isSpace) lengthWithoutEnd = trimmed.size();
  }
  if (trimEnd) trimmed.resize(lengthWithoutEnd);
  return trimmed;
}

}  // namespace game
