/*
 * Turns tagged source text into characters with glyphs, measured in ems so that one result serves
 * any size and box. `Shape` parses the source, cuts it into characters and then lets one pass
 * after another fill in their fields: line starts, directions, links and finally glyphs. The
 * passes share `Tools`, whose `Starts` and `Scripts` run parallel to `characters_`, so
 * `FindCharacters` has to come first. `FindDirections` has to precede `ShapeRuns`, because a run
 * ends where the level changes. Glyphs lie in one array, and each character refers to its own by
 * first index and count.
 */
#include "engine/text/shaped_text.h"

#include <hb.h>
#include <unicode/ubidi.h>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

#include "engine/app/app.h"
#include "engine/text/unicode.h"

namespace game {
namespace {

// In ems for each unit of weight: a gap of 300 between two fonts gives 300 * 0.00003 = 0.009 em.
constexpr float THICKENING_PER_WEIGHT = 0.003f / 100;
/// In ems. It keeps piles of accents out of the lines above and below.
constexpr float MAX_MARK_SHIFT = 0.6f;
/// Hebrew is the first script that runs from right to left.
constexpr char16_t FIRST_RIGHT_TO_LEFT_UNIT = 0x590;

// Warnings pass, because `U_FAILURE` is true for errors alone.
void RequireIcuSuccess(UErrorCode status) {
  if (U_FAILURE(status)) throw std::runtime_error(std::string("[ShapedText] ICU failed: ") + u_errorName(status));
}

icu::LocalUBreakIteratorPointer OpenBreakIterator(UBreakIteratorType type) {
  UErrorCode status = U_ZERO_ERROR;
  icu::LocalUBreakIteratorPointer iterator(ubrk_open(type, "", nullptr, 0, &status));
  RequireIcuSuccess(status);
  return iterator;
}

// ICU refers to the units without copying them, so they must stay alive and unchanged for as long
// as the iterator is in use.
UBreakIterator* StartBreakIterator(const icu::LocalUBreakIteratorPointer& iterator, std::u16string_view units) {
  UErrorCode status = U_ZERO_ERROR;
  ubrk_setText(iterator.getAlias(), units.data(), static_cast<int32_t>(units.size()), &status);
  RequireIcuSuccess(status);
  return iterator.getAlias();
}

/// Digits, punctuation and spaces have none of their own.
bool IsRealScript(hb_script_t script) {
  return script != HB_SCRIPT_COMMON && script != HB_SCRIPT_INHERITED && script != HB_SCRIPT_UNKNOWN;
}

}  // namespace

/// What is slow to make or only needed while shaping. Each `App` has one.
struct ShapedText::Tools {
  /// Fills the buffer with some of the characters. Those around them tell how the letters at the ends are joined.
  hb_buffer_t* FillBuffer(size_t first, size_t end, bool isRightToLeft) {
    hb_buffer_t* buffer = Buffer.get();
    hb_buffer_clear_contents(buffer);
    // The whole text is passed along with the range, so the clusters that come back count units
    // from the start of the text. `ShapeRun` relies on that when it compares them with `Starts`.
    hb_buffer_add_utf16(buffer, reinterpret_cast<const uint16_t*>(Parsed.Units.data()),
                        static_cast<int>(Parsed.Units.size()), Starts[first],
                        static_cast<int>(Starts[end] - Starts[first]));
    // By now `ShapeRuns` has put the script of the whole run into the slot of its first character.
    hb_buffer_set_script(buffer, Scripts[first]);
    hb_buffer_set_direction(buffer, isRightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    return buffer;
  }

  ParsedText Parsed;
  // Character i covers the units from Starts[i] up to Starts[i + 1]. An "e" with a combining
  // accent and then an "x" give 0, 2, 3.
  std::vector<uint32_t> Starts;      // the first unit of each character, and then the count of units
  std::vector<hb_script_t> Scripts;  // of each character
  icu::LocalUBreakIteratorPointer CharacterBreaks = OpenBreakIterator(UBRK_CHARACTER);
  icu::LocalUBreakIteratorPointer LineBreaks = OpenBreakIterator(UBRK_LINE);
  icu::LocalUBiDiPointer Directions{ubidi_open()};
  std::unique_ptr<hb_buffer_t, void (*)(hb_buffer_t*)> Buffer{hb_buffer_create(), hb_buffer_destroy};
};

void ShapedText::Shape(std::string_view source, const TextFormat& format) {
  characters_.clear();
  glyphs_.clear();
  links_.clear();
  ellipsis_ = {};
  sourceLength_ = 0;
  isCut_ = false;
  // Everything was emptied above, so without a font the text counts as having no characters.
  if (!format.Face) return;

  // These are shared by the texts of an `App` and overwritten by each call, so whatever must
  // outlast it is copied into the members.
  Tools& tools = App::Current().Global<Tools>();
  tools.Parsed.Parse(source, format.HasTags);
  sourceLength_ = tools.Parsed.SourceLength;
  isCut_ = sourceLength_ < source.size();
  capHeight_ = format.Face->CapHeight();
  FindCharacters(tools, format);
  FindLineStarts(tools);
  FindDirections(tools);
  FindLinks(tools);
  ShapeRuns(tools, format);
  FindEllipsis(format);
}

size_t ShapedText::OffsetOf(size_t character) const {
  return character < characters_.size() ? characters_[character].Offset : sourceLength_;
}

// The binary search needs offsets that never fall. With characters at bytes 0 and 4, an offset of
// 2 gives character 1.
size_t ShapedText::CharacterAt(size_t offset) const {
  return static_cast<size_t>(std::ranges::lower_bound(characters_, offset, {}, &Character::Offset) -
                             characters_.begin());
}

void ShapedText::FindCharacters(Tools& tools, const TextFormat& format) {
  const std::u16string_view units = tools.Parsed.Units;
  // With the 0 in front, each break that follows ends one character and starts the next. An empty
  // text leaves just the 0.
  tools.Starts.assign(1, 0);
  tools.Scripts.clear();
  UBreakIterator* breaks = StartBreakIterator(tools.CharacterBreaks, units);
  for (int32_t end = ubrk_next(breaks); end != UBRK_DONE; end = ubrk_next(breaks)) {
    const uint32_t start = tools.Starts.back();
    tools.Starts.push_back(static_cast<uint32_t>(end));
    const std::u16string_view written = units.substr(start, tools.Starts.back() - start);
    size_t letterEnd = 0;
    // The first code point speaks for the whole character, so an accent after a letter has no say
    // in the script.
    const char32_t letter = ReadCodePoint(written, &letterEnd);
    tools.Scripts.push_back(hb_unicode_script(hb_unicode_funcs_get_default(), letter));

    Character& character = characters_.emplace_back();
    character.Style = tools.Parsed.Styles[tools.Parsed.Origins[start].Style];
    character.Offset = tools.Parsed.Origins[start].Offset;
    character.IsAscii = written.size() == 1 && letter < 0x80;
    character.IsSpace = written.size() == 1 && u_isWhitespace(written[0]);
    character.IsLineBreak = letter == '\n';
    const bool isBold = format.IsBold || character.Style.IsBold;
    // A line break is looked up as a space, since `ShapeRuns` skips it and never asks its font for
    // a glyph.
    character.Face = &format.Face->FindFontFor(character.IsLineBreak ? u" " : written, isBold);
    const float wantedWeight = (isBold ? format.Face->Bold() : *format.Face).Weight();
    // Negative if the font that was found is heavier than the wanted one, and 0 if they weigh the
    // same.
    character.Thickening = (wantedWeight - character.Face->Weight()) * THICKENING_PER_WEIGHT;
  }
}

// Walks the characters and ICU's breaks side by side, as both ascend. In "ab cd" the breaks are 0,
// 3 and 5, so "a" and "c" can start a line. A break inside a character matches no start and is
// passed over.
void ShapedText::FindLineStarts(Tools& tools) {
  UBreakIterator* breaks = StartBreakIterator(tools.LineBreaks, tools.Parsed.Units);
  int32_t next = 0;
  for (size_t i = 0; i < characters_.size(); ++i) {
    const auto start = static_cast<int32_t>(tools.Starts[i]);
    while (next != UBRK_DONE && next < start) next = ubrk_next(breaks);
    characters_[i].CanStartLine = next == start;
  }
}

void ShapedText::FindDirections(Tools& tools) {
  const std::u16string_view units = tools.Parsed.Units;
  // Levels stay at 0, which means left to right. Surrogates lie above the limit, so a text with
  // emoji takes the longer way.
  if (std::ranges::all_of(units, [](char16_t unit) { return unit < FIRST_RIGHT_TO_LEFT_UNIT; })) return;
  UBiDi* directions = tools.Directions.getAlias();
  // Each round takes one paragraph with the line break that ends it, so that each gets a direction
  // of its own. "ab\ncd" gives the characters 0 to 2 and then 3 to 4.
  for (size_t first = 0, end = 0; first < characters_.size(); first = end) {
    while (end < characters_.size() && !characters_[end++].IsLineBreak) continue;
    const uint32_t start = tools.Starts[first];
    UErrorCode status = U_ZERO_ERROR;
    // The first character with a strong direction decides the paragraph's level, and without one
    // it is left to right. ICU's positions count from the paragraph's start, hence the subtraction
    // below.
    ubidi_setPara(directions, &units[start], static_cast<int32_t>(tools.Starts[end] - start), UBIDI_DEFAULT_LTR,
                  nullptr, &status);
    RequireIcuSuccess(status);
    for (size_t i = first; i < end; ++i) {
      characters_[i].Level = ubidi_getLevelAt(directions, static_cast<int32_t>(tools.Starts[i] - start));
      characters_[i].ParagraphLevel = ubidi_getParaLevel(directions);
    }
  }
}

void ShapedText::FindLinks(const Tools& tools) {
  for (size_t i = 0; i < characters_.size(); ++i) {
    const int link = characters_[i].Style.Link;
    if (link < 0) continue;
    // A link grows as long as its neighbours carry the same index. Indices -1, 0, 0, 1 give one
    // link over characters 1 to 2 and another over 3.
    if (i == 0 || characters_[i - 1].Style.Link != link) {
      links_.push_back({tools.Parsed.LinkIds[static_cast<size_t>(link)], i, i});
    }
    links_.back().Last = i;
  }
}

void ShapedText::ShapeRuns(Tools& tools, const TextFormat& format) {
  for (size_t first = 0, end = 1; first < characters_.size(); first = end++) {
    const Character& leader = characters_[first];
    if (leader.IsLineBreak) continue;
    // A reference, so that a script found further on is stored where `FillBuffer` reads it.
    hb_script_t& script = tools.Scripts[first];
    for (; end < characters_.size(); ++end) {
      const Character& next = characters_[end];
      // A run is shaped with one font and one direction. Characters of different sizes are kept
      // apart too, since a glyph that joined them would have no single size.
      if (next.IsLineBreak || next.Face != leader.Face || next.Level != leader.Level ||
          next.Style.Size != leader.Style.Size) {
        break;
      }
      // Neutral characters at the start take the first real script that follows, and later ones
      // stay in the run. In "1 a б" the run is "1 a " in Latin, and "б" starts another.
      if (!IsRealScript(script)) script = tools.Scripts[end];
      if (IsRealScript(tools.Scripts[end]) && tools.Scripts[end] != script) break;
    }
    // Spacing would tear apart the scripts that join their letters, which all come from fallback fonts.
    const bool isFallback = leader.Face != format.Face && leader.Face.Get() != &format.Face->Bold();
    ShapeRun(tools, first, end, isFallback ? 0 : format.LetterSpacing);
  }
}

void ShapedText::ShapeRun(Tools& tools, size_t first, size_t end, float letterSpacing) {
  const bool isRightToLeft = characters_[first].IsRightToLeft();
  hb_buffer_t* buffer = tools.FillBuffer(first, end, isRightToLeft);
  const float unit = characters_[first].Face->Shape(buffer);
  // HarfBuzz returns such a run from left to right, with falling clusters. The loop below needs
  // them to rise, and reversing by cluster keeps the glyphs of one cluster in their order.
  if (isRightToLeft) hb_buffer_reverse_clusters(buffer);  // into the order of reading
  unsigned count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, nullptr);

  // Each round takes the glyphs whose clusters lie within one character, so they are contiguous,
  // as `GlyphsOf` requires.
  for (unsigned g = 0; g < count;) {
    while (tools.Starts[first + 1] <= infos[g].cluster) ++first;
    Character& owner = characters_[first];
    owner.FirstGlyph = static_cast<uint32_t>(glyphs_.size());
    float width = 0;
    for (; g < count && infos[g].cluster < tools.Starts[first + 1]; ++g, ++owner.GlyphCount) {
      const Vector2 shift = Vector2(positions[g].x_offset, positions[g].y_offset) * unit;
      glyphs_.push_back({static_cast<uint16_t>(infos[g].codepoint),
                         {width + shift.x, std::clamp(shift.y, -MAX_MARK_SHIFT, MAX_MARK_SHIFT)}});
      width += static_cast<float>(positions[g].x_advance) * unit;
    }
    // Characters that became one glyph share its width, so that a caret can stand between them.
    size_t next = first + 1;
    // If "ffi" became one glyph and the next glyph has cluster 3, characters 1 and 2 are joined to
    // character 0.
    while (next < end && (g == count || tools.Starts[next + 1] <= infos[g].cluster))
      characters_[next++].IsJoined = true;
    const float spacing = width > 0 ? letterSpacing : 0;
    // A glyph 0.9 em wide for three characters gives each 0.3. Strongly negative spacing stops at
    // 0, so an advance never turns negative.
    const float share = std::max(width + spacing, 0.0f) / static_cast<float>(next - first);
    for (size_t i = first; i < next; ++i) characters_[i].Advance = share;
    // Half of the spacing goes on either side. From right to left, the owner is the rightmost of
    // the joined characters, so its glyphs move left over the others: by 0.6 em for three shares
    // of 0.3.
    const float left = spacing / 2 - (isRightToLeft ? share * static_cast<float>(next - first - 1) : 0);
    for (size_t i = owner.FirstGlyph; i < glyphs_.size(); ++i) glyphs_[i].Offset.x += left;
    first = next;
  }
}

void ShapedText::FindEllipsis(const TextFormat& format) {
  ellipsis_.Face = &format.Face->FindFontFor(u"…", format.IsBold);
  // Its glyph goes into the same array, so `GlyphsOf` works for the ellipsis as for any character.
  ellipsis_.FirstGlyph = static_cast<uint32_t>(glyphs_.size());
  ellipsis_.GlyphCount = 1;
  glyphs_.push_back({ellipsis_.Face->FindGlyph(U'…'), {0, 0}});
  ellipsis_.Advance = ellipsis_.Face->GetAdvance(glyphs_.back().Id);
}

}  // namespace game
