/*
 * Rounds the shore and the roads of a plan, and measures how far a point is from them. Both
 * measurements rest on the squared distance to a segment, so that a root is taken only once for
 * the shore or for each road. They use the points as they stand, so for soft bends one has to
 * measure on the result of `Rounded`.
 */
#include "engine/models/ground_plan.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/codecs.h"
#include "engine/math/scalars.h"

namespace game {
namespace {

// Where this starts off a squared distance, the root of it is 1000.
constexpr float FAR_FROM_EVERYTHING = 1e6f;

/// Cuts each corner off at a quarter of its sides. An open line keeps its ends.
std::vector<Vector2> CutCorners(const std::vector<Vector2>& line, bool isClosed) {
  std::vector<Vector2> cut;
  for (size_t i = 0, count = line.size(); i < count; ++i) {
    if (!isClosed && (i == 0 || i + 1 == count)) {
      cut.push_back(line[i]);
    } else {
      // A corner at (0, 0) between (4, 0) and (0, 4) becomes (1, 0) and (0, 1).
      cut.push_back(glm::mix(line[i], line[(i + count - 1) % count], 0.25f));
      cut.push_back(glm::mix(line[i], line[(i + 1) % count], 0.25f));
    }
  }
  return cut;
}

float GetSquaredDistanceToSegment(Vector2 point, Vector2 from, Vector2 to) {
  const Vector2 along = to - from;
  // The tiny addend avoids 0 / 0 when both ends are the same point.
  const Vector2 away = point - from - along * Clamp01(glm::dot(point - from, along) / (glm::dot(along, along) + 1e-9f));
  return glm::dot(away, away);
}

}  // namespace

void GroundPlan::Road::Describe(Fields& fields) {
  fields.Add("path", Path);
  fields.Add("width", Width);
  fields.Add("paved", IsPaved);
}

GroundPlan GroundPlan::Rounded() const {
  GroundPlan rounded{CutCorners(CutCorners(Shore, true), true), Roads};
  for (Road& road : rounded.Roads) road.Path = CutCorners(CutCorners(road.Path, false), false);
  return rounded;
}

float GroundPlan::GetInlandDistance(Vector2 point) const {
  if (Shore.empty()) return FAR_FROM_EVERYTHING;
  float nearest = FAR_FROM_EVERYTHING;
  bool isInside = false;  // a ray from inside crosses the shore an odd number of times
  Vector2 from = Shore.back();
  for (const Vector2 to : Shore) {
    nearest = std::min(nearest, GetSquaredDistanceToSegment(point, from, to));
    // Counting only one end as above keeps a corner at the point's height from being crossed
    // twice, and skips level sides, which would divide by zero.
    if ((from.y > point.y) != (to.y > point.y)) {
      isInside ^= point.x < std::lerp(from.x, to.x, (point.y - from.y) / (to.y - from.y));
    }
    from = to;
  }
  return isInside ? std::sqrt(nearest) : -std::sqrt(nearest);
}

float GroundPlan::GetRoadDistance(Vector2 point, bool isPaved) const {
  float distance = FAR_FROM_EVERYTHING;
  for (const Road& road : Roads) {
    if (road.IsPaved != isPaved) continue;
    float nearest = FAR_FROM_EVERYTHING;
    for (size_t i = 0; i < road.Path.size(); ++i) {
      // The first step measures to the first point alone, so a path with a single point works too.
      nearest = std::min(nearest, GetSquaredDistanceToSegment(point, road.Path[i > 0 ? i - 1 : 0], road.Path[i]));
    }
    distance = std::min(distance, std::sqrt(nearest) - road.Width / 2);
  }
  return distance;
}

}  // namespace game
