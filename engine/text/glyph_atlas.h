#pragma once

#include <cstdint>
#include <list>
#include <unordered_map>
#include <vector>

#include "engine/graphics/texture.h"
#include "engine/math/rect.h"

namespace game {

class Font;

/// The one texture that holds the distance fields of all fonts' glyphs.
///
/// It is a grid of cells, and each glyph is scaled to fill its cell. A glyph stays while a `GlyphSet` holds it, and
/// after that until its cell is needed. So meshes never go stale, and the texture never grows. If more glyphs are held
/// than there are large cells, the others get small cells, and after those none. Some large cells are kept for ASCII,
/// so that what players write can't push out the interface's own words and numbers.
class GlyphAtlas final : public Object {
 public:
  struct Glyph {
    Rect Ink;   // in ems, from its origin; empty for a space
    Rect Area;  // the square around it that its cell shows
    Rect Uv;
  };

  /// The current `App`'s.
  static GlyphAtlas& Current();
  GlyphAtlas();

  Texture* GetTexture() const { return texture_.get(); }
  /// How many glyphs it has drawn so far.
  int64_t DrawnCount() const { return drawnCount_; }

 private:
  friend class GlyphSet;

  struct Cell {
    glm::ivec2 Corner;
    uint64_t Key = 0;
    Glyph Holds = {};
    int Users = 0;
  };
  using CellIterator = std::list<Cell>::iterator;

  /// The cells of one size.
  struct Shelf {
    Shelf(int side, int firstRow, int endRow);

    int Side;
    std::list<Cell> Held;
    std::list<Cell> Free;  // the longest unused first
    std::unordered_map<uint64_t, CellIterator> ByKey;
  };

  /// Returns false if that would leave fewer free cells than the reserve.
  bool Hold(Shelf& shelf, Font& font, uint16_t glyph, size_t reserve, CellIterator* cell);
  static void Release(Shelf& shelf, CellIterator cell);
  void Draw(const Shelf& shelf, Font& font, uint16_t glyph, Cell* cell);

  Owned<Texture> texture_;
  Shelf large_;
  Shelf small_;
  int64_t drawnCount_ = 0;
};

/// Keeps the glyphs of one mesh in the current `App`'s atlas.
class GlyphSet {
 public:
  GlyphSet() = default;
  GlyphSet(const GlyphSet&) = delete;
  GlyphSet& operator=(const GlyphSet&) = delete;
  ~GlyphSet() { Clear(); }

  /// Null if the atlas is full. Otherwise valid until `Clear`.
  const GlyphAtlas::Glyph* Add(Font& font, uint16_t glyph, bool isAscii);
  void Clear();

  /// Whether a glyph got a small cell or none.
  bool IsStarved() const { return lacksLargeCell_; }
  /// Whether adding the glyphs again would find better cells for some.
  bool CanImprove() const;

 private:
  struct Entry {
    GlyphAtlas::Shelf* Shelf;
    GlyphAtlas::CellIterator Cell;
  };

  Ref<GlyphAtlas> atlas_;
  std::vector<Entry> entries_;
  bool lacksLargeCell_ = false;
  bool lacksAnyCell_ = false;
};

}  // namespace game
