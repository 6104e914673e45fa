#include "engine/text/rich_text.h"

#include <unicode/uchar.h>

#include <algorithm>
#include <array>
#include <charconv>

#include "base/text.h"
#include "engine/text/unicode.h"

namespace game {
namespace {

constexpr size_t MAX_TAG_LENGTH = 256;
/// Tags and dropped characters don't count as length, so the source has a limit of its own.
constexpr size_t MAX_SOURCE_LENGTH = 20 * MAX_TEXT_LENGTH;
/// No language puts more marks on a letter. Players who want to scribble over a screen do.
constexpr int MAX_MARKS_IN_A_ROW = 8;

/// The values of nested tags. Beyond its depth, the innermost value stays until its tag is closed.
template <class Value>
class TagStack {
 public:
  void Push(Value value) { values_[std::min(++depth_, MAX_DEPTH)] = value; }
  void Pop() { depth_ -= depth_ > 0; }
  /// The default value if no tag is open.
  Value Top() const { return values_[std::min(depth_, MAX_DEPTH)]; }

 private:
  static constexpr size_t MAX_DEPTH = 16;
  std::array<Value, MAX_DEPTH + 1> values_{};
  size_t depth_ = 0;
};

std::optional<Color32> ParseTagColor(std::string_view text) {
  if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return std::nullopt;
  uint32_t bits = 0;
  const char* end = text.data() + text.size();
  if (std::from_chars(text.data() + 1, end, bits, 16).ptr != end) return std::nullopt;
  return Color32::Unpack(text.size() == 7 ? bits << 8 | 0xFF : bits);
}

class OpenTags {
 public:
  explicit OpenTags(std::vector<std::string>* linkIds) : linkIds_(linkIds) {}

  /// Takes what stands between the angle brackets. Returns false if that is no tag.
  bool Apply(std::string_view tag) {
    const size_t equals = tag.find('=');
    const std::string_view name = tag.substr(0, equals);
    std::string_view value = equals == std::string_view::npos ? "" : tag.substr(equals + 1);
    if (value.size() >= 2 && value.starts_with('"') && value.ends_with('"')) value = value.substr(1, value.size() - 2);

    if (IsNamed(tag, "b")) {
      bold_.Push(true);
    } else if (const auto color = IsNamed(name, "color") ? ParseTagColor(value) : std::nullopt) {
      tints_.Push(color);
    } else if (const auto size = IsNamed(name, "size") ? ParseNumber<float>(value) : std::nullopt; size >= 0.0f) {
      sizes_.Push(std::clamp(*size, 1.0f, MAX_FONT_SIZE));
    } else if (IsNamed(name, "link")) {
      link_ = static_cast<int>(linkIds_->size());
      linkIds_->emplace_back(value);
    } else {
      return Close(tag);
    }
    return true;
  }

  TagStyle Style() const { return {tints_.Top(), sizes_.Top(), link_, bold_.Top()}; }

  static bool IsNamed(std::string_view written, std::string_view name) {
    return std::ranges::equal(written, name, {}, [](char c) { return c >= 'A' && c <= 'Z' ? c - 'A' + 'a' : c; });
  }

 private:
  bool Close(std::string_view tag) {
    if (IsNamed(tag, "/b")) {
      bold_.Pop();
    } else if (IsNamed(tag, "/color")) {
      tints_.Pop();
    } else if (IsNamed(tag, "/size")) {
      sizes_.Pop();
    } else if (IsNamed(tag, "/link")) {
      link_ = -1;
    } else {
      return false;
    }
    return true;
  }

  std::vector<std::string>* linkIds_;
  TagStack<bool> bold_;
  TagStack<std::optional<Color32>> tints_;
  TagStack<float> sizes_;
  int link_ = -1;
};

/// What stands between the angle brackets at the start of the text. Empty if it starts with no such thing.
std::string_view FindTagAtStart(std::string_view text) {
  if (!text.starts_with('<')) return {};
  const size_t end = text.substr(0, MAX_TAG_LENGTH).find_first_of("<>", 1);
  return end != std::string_view::npos && text[end] == '>' ? text.substr(1, end - 1) : std::string_view();
}

bool TakesNoSpace(char32_t c) {
  return c >= 0x300 && (U_GET_GC_MASK(static_cast<UChar32>(c)) & (U_GC_M_MASK | U_GC_CF_MASK)) != 0;
}

}  // namespace

std::string EscapeRichText(std::string_view text) {
  std::string escaped;
  bool runsRightToLeft = false;
  for (size_t offset = 0; offset < text.size();) {
    const char32_t c = ReadCodePoint(text, &offset);
    const bool changesDirection = (c >= 0x202A && c <= 0x202E) || (c >= 0x2066 && c <= 0x2069);
    const UCharDirection direction = u_charDirection(static_cast<UChar32>(c));
    runsRightToLeft |= direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC;
    if (c == '<') {
      escaped += "<lt>";
    } else if (!changesDirection) {
      AppendUtf8(&escaped, c);
    }
  }
  if (!runsRightToLeft) return escaped;
  std::string isolated;
  AppendUtf8(&isolated, 0x2068);  // first strong isolate
  isolated += escaped;
  AppendUtf8(&isolated, 0x2069);  // end of the isolate
  return isolated;
}

void ParsedText::Parse(std::string_view source, bool hasTags) {
  Units.clear();
  Origins.clear();
  Styles.clear();
  LinkIds.clear();
  OpenTags tags(&LinkIds);
  bool isStyleNew = true;
  int marksInARow = 0;
  size_t offset = 0;
  while (offset < std::min(source.size(), MAX_SOURCE_LENGTH) && Units.size() < MAX_TEXT_LENGTH) {
    const auto start = static_cast<uint32_t>(offset);
    const std::string_view tag = hasTags ? FindTagAtStart(source.substr(offset)) : std::string_view();
    if (!tag.empty() && tags.Apply(tag)) {
      offset += tag.size() + 2;
      isStyleNew = true;
      continue;
    }
    const char32_t c = ReplaceControl(ReadCodePoint(source, &offset));
    if (OpenTags::IsNamed(tag, "lt")) offset += tag.size() + 1;
    if (c == 0) continue;
    marksInARow = TakesNoSpace(c) ? marksInARow + 1 : 0;
    if (marksInARow > MAX_MARKS_IN_A_ROW) continue;

    if (isStyleNew) Styles.push_back(tags.Style());
    isStyleNew = false;
    AppendUtf16(&Units, c);
    Origins.resize(Units.size(), {start, static_cast<uint32_t>(Styles.size() - 1)});
  }
  SourceLength = offset;
}

}  // namespace game
