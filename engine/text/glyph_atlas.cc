#include "engine/text/glyph_atlas.h"

#include <algorithm>

#include "engine/app/app.h"
#include "engine/text/distance_field.h"
#include "engine/text/font.h"

namespace game {
namespace {

/// The most that every OpenGL ES 3 device allows. It holds 768 large cells and 1024 small ones.
constexpr int GLYPH_ATLAS_SIDE = 2048;
constexpr int FIRST_ROW_OF_SMALL_CELLS = 1536;
constexpr int LARGE_CELL_SIDE = 64;
constexpr int SMALL_CELL_SIDE = 32;
constexpr size_t CELLS_KEPT_FOR_ASCII = 192;

}  // namespace

GlyphAtlas::Shelf::Shelf(int side, int firstRow, int endRow) : Side(side) {
  for (int y = firstRow; y < endRow; y += side) {
    for (int x = 0; x < GLYPH_ATLAS_SIDE; x += side) Free.push_back({{x, y}});
  }
}

GlyphAtlas& GlyphAtlas::Current() { return App::Current().Global<GlyphAtlas>(); }

GlyphAtlas::GlyphAtlas()
    : texture_(CreateAsset<Texture>()),
      large_(LARGE_CELL_SIDE, 0, FIRST_ROW_OF_SMALL_CELLS),
      small_(SMALL_CELL_SIDE, FIRST_ROW_OF_SMALL_CELLS, GLYPH_ATLAS_SIDE) {
  texture_->Reset({PixelSize(GLYPH_ATLAS_SIDE), TextureSpec::Format::Channel});
}

bool GlyphAtlas::Hold(Shelf& shelf, Font& font, uint16_t glyph, size_t reserve, CellIterator* cell) {
  const uint64_t key = uint64_t{1} << 48 | uint64_t{font.Id()} << 16 | glyph;  // never 0, as in an unused cell
  const auto known = shelf.ByKey.find(key);
  const bool isHeld = known != shelf.ByKey.end() && known->second->Users > 0;
  if (!isHeld && shelf.Free.size() <= reserve) return false;

  if (known != shelf.ByKey.end()) {
    *cell = known->second;
  } else {
    *cell = shelf.Free.begin();
    shelf.ByKey.erase((*cell)->Key);
    shelf.ByKey[(*cell)->Key = key] = *cell;
    Draw(shelf, font, glyph, &**cell);
  }
  if ((*cell)->Users++ == 0) shelf.Held.splice(shelf.Held.end(), shelf.Free, *cell);
  return true;
}

void GlyphAtlas::Release(Shelf& shelf, CellIterator cell) {
  if (--cell->Users == 0) shelf.Free.splice(shelf.Free.end(), shelf.Held, cell);
}

void GlyphAtlas::Draw(const Shelf& shelf, Font& font, uint16_t glyph, Cell* cell) {
  ++drawnCount_;
  cell->Holds = {};
  const Outline outline = font.GetOutline(glyph);
  if (outline.Segments().empty()) return;

  // The field ends at the centres of the outermost pixels, so that filtering never reads a neighbouring cell.
  const auto side = static_cast<float>(shelf.Side);
  const Rect ink = outline.Bounds();
  const float extent = (std::max(ink.width, ink.height) + 2 * FIELD_REACH) * side / (side - 1);
  const Vector2 corner = Vector2(cell->Corner), atlasSize(GLYPH_ATLAS_SIDE);
  cell->Holds = {ink, Rect::FromMinMax(ink.Center() - extent / 2, ink.Center() + extent / 2),
                 Rect::FromMinMax(corner / atlasSize, (corner + side) / atlasSize)};
  texture_->Write(cell->Corner, PixelSize(shelf.Side), MakeDistanceField(outline, cell->Holds.Area, shelf.Side));
}

const GlyphAtlas::Glyph* GlyphSet::Add(Font& font, uint16_t glyph, bool isAscii) {
  if (!atlas_) atlas_ = &GlyphAtlas::Current();
  GlyphAtlas& atlas = *atlas_;
  Entry entry{&atlas.large_, {}};
  if (!atlas.Hold(atlas.large_, font, glyph, isAscii ? 0 : CELLS_KEPT_FOR_ASCII, &entry.Cell)) {
    lacksLargeCell_ = true;
    entry.Shelf = &atlas.small_;
    if (!atlas.Hold(atlas.small_, font, glyph, 0, &entry.Cell)) {
      lacksAnyCell_ = true;
      return nullptr;
    }
  }
  entries_.push_back(entry);
  return &entry.Cell->Holds;
}

void GlyphSet::Clear() {
  if (atlas_) {
    for (const Entry& entry : entries_) GlyphAtlas::Release(*entry.Shelf, entry.Cell);
  }
  entries_.clear();
  lacksLargeCell_ = lacksAnyCell_ = false;
}

bool GlyphSet::CanImprove() const {
  return atlas_ && ((lacksLargeCell_ && atlas_->large_.Free.size() > CELLS_KEPT_FOR_ASCII) ||
                    (lacksAnyCell_ && !atlas_->small_.Free.empty()));
}

}  // namespace game
