/*
 * Evaluates cubic Bezier curves, and measures and searches them by sampling. `AproxLenght` adds up
 * straight segments between samples, `AproxT` walks along such segments until it has covered a
 * distance, and `ClosestFrac` narrows a range of `t` around the nearest sample. More steps bring
 * these results closer to the true curve, at the cost of more calls to `Sample`.
 */
#include "engine/math/bezier.h"

#include <algorithm>
#include <limits>
#include <stdexcept>

namespace game {

float SampleBezier(float t, float start, float control1, float control2, float end) {
  // The four weights add up to 1; at `t` = 0.5 they are 1/8, 3/8, 3/8 and 1/8.
  const float u = 1 - t;
  return u * u * u * start + 3 * u * u * t * control1 + 3 * u * t * t * control2 + t * t * t * end;
}

Vector2 Bezier2D::Sample(float t) const {
  return {SampleBezier(t, start.x, control1.x, control2.x, end.x),
          SampleBezier(t, start.y, control1.y, control2.y, end.y)};
}

float Bezier2D::AproxLenght(int steps) const {
  float length = 0;
  Vector2 previous = start;
  for (int i = 1; i <= steps; ++i) {
    const Vector2 point = Sample(static_cast<float>(i) / static_cast<float>(steps));
    length += glm::distance(previous, point);
    previous = point;
  }
  return length;
}

float Bezier2D::AproxT(float distance, int steps) const {
  if (steps < 1) throw std::logic_error("[Bezier2D] AproxT needs at least one step.");
  if (distance <= 0) return 0;
  const float stepCount = static_cast<float>(steps);
  float length = 0;
  Vector2 previous = start;
  // The loop ends only by the return at `i == steps` or earlier, which is why fewer than one step
  // is refused above.
  for (int i = 1;; ++i) {
    const float t = static_cast<float>(i) / stepCount;
    const Vector2 point = Sample(t);
    const float segment = glm::distance(previous, point);
    length += segment;
    // If a curve of length 10 ends with a segment of 0.5, a distance of 11 gives 1 - 0.05 * (-1 /
    // 0.5) = 1.1 with 20 steps. A segment without length would divide by zero.
    if (length >= distance || i == steps) {
      // Steps back within this segment, or forward past the last one.
      return segment == 0 ? t : t - (1 / stepCount) * ((length - distance) / segment);
    }
    previous = point;
  }
}

float Bezier2D::ClosestFrac(Vector2 pos, float tStart, float tEnd, int recurseSteps) const {
  if (recurseSteps < 0) return (tStart + tEnd) * 0.5f;
  // The next range reaches one step to either side of the best sample, a tenth of this one. From
  // 0..1, three recursions make four passes and leave a width of at most 0.0001, whose middle is
  // the result.
  const float step = (tEnd - tStart) / CLOSEST_POINT_LINEAR_STEPS;
  float best = 0;
  float bestDistance = std::numeric_limits<float>::max();
  float t = tStart;
  // The samples are counted too, because in a tiny range adding the step doesn't change t.
  for (int i = 0; i <= CLOSEST_POINT_LINEAR_STEPS && t <= tEnd; ++i, t += step) {
    const Vector2 offset = Sample(t) - pos;
    const float squaredDistance = glm::dot(offset, offset);
    if (squaredDistance < bestDistance) {
      best = t;
      bestDistance = squaredDistance;
    }
  }
  return ClosestFrac(pos, std::max(best - step, 0.0f), std::min(best + step, 1.0f), recurseSteps - 1);
}

}  // namespace game
