#include "client/app/picture_sheet.h"

namespace game {

Picture JoinPictures(const std::vector<Picture>& pictures, int columns) {
  const int count = static_cast<int>(pictures.size());
  const int rows = (count + columns - 1) / columns;
  const PixelSize size = pictures.at(0).Size;
  Picture sheet(size * PixelSize(columns, rows));
  for (int i = 0; i < count; ++i) {
    const PixelSize corner = size * PixelSize(i % columns, rows - 1 - i / columns);
    for (int y = 0; y < size.y; ++y) {
      for (int x = 0; x < size.x; ++x) sheet.At(corner.x + x, corner.y + y) = pictures[static_cast<size_t>(i)].At(x, y);
    }
  }
  return sheet;
}

}  // namespace game
