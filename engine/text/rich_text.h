// The tags of rich text, in small or capital letters:
//
//     <b>bold</b>
//     <color=#FFC83A>gold</color>          with opacity: <color=#FFC83A80>
//     <size=18>smaller</size>
//     <link=shop>marked</link>             the id is optional
//     <lt>                                 the character "<"
//
// Tags can be nested, and one that isn't closed lasts to the end. Anything else is shown as it is written.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/color.h"

namespace game {

/// A text is cut after this many UTF-16 units, which bounds the time and memory that it can take.
inline constexpr size_t MAX_TEXT_LENGTH = 10'000;
inline constexpr float MAX_FONT_SIZE = 1000;

/// Makes what a player wrote safe to put inside rich text. Its tags are shown, and its writing direction doesn't spread
/// to the words around it.
std::string EscapeRichText(std::string_view text);

/// What the tags say about a character.
struct TagStyle {
  std::optional<Color32> Tint;
  float Size = 0;  // 0 is the label's
  int Link = -1;   // counts the text's links
  bool IsBold = false;
};

/// A text apart from its tags. It is valid UTF-16, and has no control characters but '\n'.
struct ParsedText {
  struct Origin {
    uint32_t Offset;  // in the source's bytes
    uint32_t Style;
  };

  /// Replaces what it holds, and keeps its memory.
  void Parse(std::string_view source, bool hasTags);

  std::u16string Units;
  std::vector<Origin> Origins;  // one for each unit
  std::vector<TagStyle> Styles;
  std::vector<std::string> LinkIds;
  /// How many of the source's bytes were read before it was cut.
  size_t SourceLength = 0;
};

}  // namespace game
