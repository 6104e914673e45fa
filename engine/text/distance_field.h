#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/rect.h"

namespace game {

/// The closed contours of a glyph as straight segments, in ems. They may overlap.
class Outline {
 public:
  struct Segment {
    Vector2 From, To;
  };

  void MoveTo(Vector2 point) { pen_ = point; }
  void LineTo(Vector2 point);
  void CurveTo(Vector2 control, Vector2 end);
  void CurveTo(Vector2 firstControl, Vector2 secondControl, Vector2 end);

  const std::vector<Segment>& Segments() const { return segments_; }
  /// It must have segments.
  Rect Bounds() const;

 private:
  std::vector<Segment> segments_;
  Vector2 pen_{0};
};

/// How far a distance field reaches from the outline, in ems. That limits the width of a label's outline.
inline constexpr float FIELD_REACH = 0.18f;

/// Samples the distance to the outline at the centres of `side` × `side` pixels that cover a square. Rows count from
/// the bottom. The values run from 0 at `FIELD_REACH` outside to 255 as far inside.
std::vector<uint8_t> MakeDistanceField(const Outline& outline, const Rect& square, int side);

}  // namespace game
