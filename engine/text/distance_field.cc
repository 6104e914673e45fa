#include "engine/text/distance_field.h"

#include <algorithm>
#include <cmath>
#include <cstddef>

namespace game {
namespace {

/// How far the segments may stray from a curve, in ems.
constexpr float CURVE_TOLERANCE = 0.0008f;

/// A square of pixels whose centres have whole coordinates.
template <class Value>
struct FieldGrid {
  FieldGrid(int side, Value value) : Side(side), Values(static_cast<size_t>(side * side), value) {}
  Value* Row(int y) { return &Values[static_cast<size_t>(y * Side)]; }
  /// The first row or column at or after the coordinate, or `Side`.
  int From(float coordinate) const { return std::clamp(static_cast<int>(std::ceil(coordinate)), 0, Side); }

  int Side;
  std::vector<Value> Values;
};

/// How often the contours wind around each pixel. It is inside unless that is 0.
FieldGrid<int> CountWindings(const std::vector<Outline::Segment>& segments, int side) {
  FieldGrid<int> windings(side, 0);
  for (const auto& [from, to] : segments) {
    const int endRow = windings.From(std::max(from.y, to.y));
    for (int y = windings.From(std::min(from.y, to.y)); y < endRow; ++y) {
      const int x = windings.From(from.x + (to.x - from.x) * (static_cast<float>(y) - from.y) / (to.y - from.y));
      if (x < side) windings.Row(y)[x] += to.y > from.y ? 1 : -1;
    }
  }
  for (int y = 0; y < side; ++y) {
    for (int x = 1; x < side; ++x) windings.Row(y)[x] += windings.Row(y)[x - 1];
  }
  return windings;
}

/// Whether the four pixels around a point are inside, as they are where one contour runs through another.
bool IsBuried(FieldGrid<int>& windings, Vector2 point) {
  const int x = windings.From(point.x), y = windings.From(point.y);
  if (std::min(x, y) == 0 || std::max(x, y) == windings.Side) return false;
  return windings.Row(y)[x] && windings.Row(y)[x - 1] && windings.Row(y - 1)[x] && windings.Row(y - 1)[x - 1];
}

/// Lowers the squared distances of the pixels within reach of a segment.
void ApproachSegment(FieldGrid<float>& squares, Vector2 from, Vector2 to, float reach) {
  const Vector2 along = to - from, min = glm::min(from, to) - reach, max = glm::max(from, to) + reach;
  const float length = glm::length(along);
  if (length < 1e-4f) return;
  const Vector2 direction = along / length, middle = (from + to) / 2.0f;
  const int firstColumn = squares.From(min.x), endColumn = squares.From(max.x), endRow = squares.From(max.y);
  for (int y = squares.From(min.y); y < endRow; ++y) {
    float* row = squares.Row(y);
    const float dy = static_cast<float>(y) - middle.y;
    // Free of branches, so that the compiler does several pixels at once.
    for (int x = firstColumn; x < endColumn; ++x) {
      const float dx = static_cast<float>(x) - middle.x;
      const float aside = dx * direction.y - dy * direction.x;
      const float past = std::abs(dx * direction.x + dy * direction.y) - length / 2;
      const float beyond = (past + std::abs(past)) / 2;
      const float square = aside * aside + beyond * beyond;
      row[x] = square < row[x] ? square : row[x];
    }
  }
}

/// The same for those parts of it that are a real edge of the glyph.
void ApproachEdges(FieldGrid<float>& squares, FieldGrid<int>& windings, Outline::Segment segment, float reach) {
  const int steps = 1 + static_cast<int>(glm::distance(segment.From, segment.To));
  const auto at = [&](int step) {
    return glm::mix(segment.From, segment.To, static_cast<float>(step) / static_cast<float>(steps));
  };
  int edgeStart = 0;
  for (int step = 0; step < steps; ++step) {
    if (!IsBuried(windings, at(step)) || !IsBuried(windings, at(step + 1))) continue;
    ApproachSegment(squares, at(edgeStart), at(step), reach);
    edgeStart = step + 1;
  }
  ApproachSegment(squares, at(edgeStart), segment.To, reach);
}

}  // namespace

void Outline::LineTo(Vector2 point) {
  if (point != pen_) segments_.push_back({pen_, point});
  pen_ = point;
}

void Outline::CurveTo(Vector2 control, Vector2 end) {
  CurveTo(glm::mix(pen_, control, 2.0f / 3), glm::mix(end, control, 2.0f / 3), end);
}

void Outline::CurveTo(Vector2 firstControl, Vector2 secondControl, Vector2 end) {
  const Vector2 start = pen_;
  const float bend = std::max(glm::length(start - 2.0f * firstControl + secondControl),
                              glm::length(firstControl - 2.0f * secondControl + end));
  const int steps = 1 + static_cast<int>(std::sqrt(0.75f * bend / CURVE_TOLERANCE));
  for (int step = 1; step < steps; ++step) {
    const float t = static_cast<float>(step) / static_cast<float>(steps), s = 1 - t;
    LineTo(s * s * s * start + 3 * s * t * (s * firstControl + t * secondControl) + t * t * t * end);
  }
  LineTo(end);
}

Rect Outline::Bounds() const {
  Vector2 min = segments_[0].From, max = min;
  for (const Segment& segment : segments_) {
    min = glm::min(min, segment.To);
    max = glm::max(max, segment.To);
  }
  return Rect::FromMinMax(min, max);
}

std::vector<uint8_t> MakeDistanceField(const Outline& outline, const Rect& square, int side) {
  const float scale = static_cast<float>(side) / square.width, reach = FIELD_REACH * scale;
  std::vector<Outline::Segment> segments = outline.Segments();
  for (auto& [from, to] : segments) {
    from = (from - square.Min()) * scale - 0.5f;
    to = (to - square.Min()) * scale - 0.5f;
  }
  FieldGrid<int> windings = CountWindings(segments, side);
  FieldGrid<float> squares(side, reach * reach);
  for (const Outline::Segment& segment : segments) ApproachEdges(squares, windings, segment, reach);

  std::vector<uint8_t> field(squares.Values.size());
  const float stepsPerPixel = 127.49f / reach;
  for (size_t i = 0; i < field.size(); ++i) {
    const float steps = std::sqrt(squares.Values[i]) * stepsPerPixel;
    field[i] = static_cast<uint8_t>(128 + (windings.Values[i] != 0 ? steps : -steps));
  }
  return field;
}

}  // namespace game
