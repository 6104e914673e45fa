#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/text/font.h"
#include "engine/text/rich_text.h"

namespace game {

/// What decides a text's glyphs.
struct TextFormat {
  bool operator==(const TextFormat&) const = default;

  Ref<Font> Face;  // without one, a text has no characters
  bool IsBold = false;
  bool HasTags = true;
  float LetterSpacing = 0;  // in ems
};

/// A text as characters with their glyphs, for any size and box. Lengths are in ems. This is the slow half of laying
/// out text, and `TextLayout` is the quick half.
class ShapedText {
 public:
  struct Glyph {
    uint16_t Id;
    Vector2 Offset;  // from the left end of its character's baseline
  };

  /// What a reader takes for one character, such as a letter with its accents.
  struct Character {
    Ref<Font> Face;
    TagStyle Style;
    uint32_t Offset = 0;  // in the source's bytes
    uint32_t FirstGlyph = 0;
    uint32_t GlyphCount = 0;
    float Advance = 0;
    /// How far its edges move outwards, so that a fallback font matches the weight of the text around it.
    float Thickening = 0;
    uint8_t Level = 0;  // of Unicode's bidirectional algorithm: odd levels run from right to left
    uint8_t ParagraphLevel = 0;
    bool IsAscii = false;
    bool IsSpace = false;  // a line break is one too
    bool IsLineBreak = false;
    bool CanStartLine = false;
    bool IsJoined = false;  // it is drawn by the glyphs of the character before it

    bool IsRightToLeft() const { return Level % 2 == 1; }
  };

  struct Link {
    std::string Id;
    size_t First, Last;  // characters
  };

  /// Replaces what it holds, and keeps its memory.
  void Shape(std::string_view source, const TextFormat& format);

  /// In the order in which they are read. Tags are not among them.
  const std::vector<Character>& Characters() const { return characters_; }
  /// The "…" that can follow them.
  const Character& Ellipsis() const { return ellipsis_; }
  std::span<const Glyph> GlyphsOf(const Character& character) const {
    return std::span(glyphs_).subspan(character.FirstGlyph, character.GlyphCount);
  }
  /// Those that have characters.
  const std::vector<Link>& Links() const { return links_; }
  float CapHeight() const { return capHeight_; }
  /// Whether the source was too long to be read to its end.
  bool IsCut() const { return isCut_; }

  /// Where a character starts in the source. For the count of characters, where the last one ends.
  size_t OffsetOf(size_t character) const;
  /// The first character that starts at or after that byte of the source, or their count.
  size_t CharacterAt(size_t offset) const;

 private:
  struct Tools;

  void FindCharacters(Tools& tools, const TextFormat& format);
  void FindLineStarts(Tools& tools);
  void FindDirections(Tools& tools);
  void FindLinks(const Tools& tools);
  void ShapeRuns(Tools& tools, const TextFormat& format);
  /// Shapes characters that share font, size, script and direction.
  void ShapeRun(Tools& tools, size_t first, size_t end, float letterSpacing);
  void FindEllipsis(const TextFormat& format);

  std::vector<Character> characters_;
  std::vector<Glyph> glyphs_;
  std::vector<Link> links_;
  Character ellipsis_;
  size_t sourceLength_ = 0;
  float capHeight_ = 0;
  bool isCut_ = false;
};

}  // namespace game
