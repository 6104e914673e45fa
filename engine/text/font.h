// A `.font` file names a font that is installed on the machine that builds the content. The build packs it in.
//
//     file: Lato-Semibold.ttf
//     package: fonts-lato                   # named in the error if the file isn't installed
//     bold: lato_black.font                 # for <b>; without it, bold text looks the same
//     features: [lnum, -calt]               # OpenType features to switch on or off
//     fallbacks: [fallbacks/thai.font]      # tried in this order for characters that the font lacks
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/file_kind.h"
#include "engine/text/distance_field.h"

struct hb_buffer_t;

namespace game {

/// One typeface, for all sizes. Lengths are in ems, which are multiples of the font size.
class Font final : public Asset {
 public:
  static std::string Build(const AssetSource& source);
  static Owned<Asset> Load(const AssetFile& file);

  Font();
  ~Font() override;

  /// Stays the same when the font is unloaded and loaded again.
  uint32_t Id() const { return id_; }
  /// 400 is regular and 900 is black.
  float Weight() const { return weight_; }
  float CapHeight() const { return capHeight_; }

  /// Its bold form, or itself.
  Font& Bold();
  /// The font that draws a character, given with its accents: this one or its bold form, or else a fallback. Those are
  /// loaded only here. If no font has the character, this one draws its sign for that.
  Font& FindFontFor(std::u16string_view character, bool isBold);

  /// Turns the buffer's characters into glyphs. Returns the length of a unit of their positions.
  float Shape(hb_buffer_t* buffer) const;
  /// 0 if it has none for the character.
  uint16_t FindGlyph(char32_t codePoint) const;
  float GetAdvance(uint16_t glyph) const;
  /// The rectangle that a glyph covers, from its origin on the baseline.
  Rect GetInk(uint16_t glyph) const;
  /// Empty for a space.
  Outline GetOutline(uint16_t glyph);

 private:
  /// Another font, which is loaded when it is first needed.
  struct Link {
    /// Null if there is none, or if its bundle was closed.
    Font* Open();

    Ref<Bundle> Holder;
    std::string Name;
    Ref<Font> Loaded;
  };
  struct Libraries;

  bool Has(std::u16string_view character) const;

  std::unique_ptr<Libraries> libraries_;
  uint32_t id_ = 0;
  float unit_ = 0;
  float weight_ = 0;
  float capHeight_ = 0;
  Link bold_;
  std::vector<Link> fallbacks_;
};

}  // namespace game
