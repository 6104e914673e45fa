#pragma once

#include "engine/math/vectors.h"

namespace game {

/// One coordinate of a cubic Bezier curve. A `t` outside 0..1 continues the curve.
float SampleBezier(float t, float start, float control1, float control2, float end);

/// A cubic Bezier curve in the plane. Its parameter `t` runs from 0 at the start to 1 at the end, at an uneven speed.
/// Lengths are measured along `steps` straight segments, anew in every call.
struct Bezier2D {
  static constexpr int LENGHT_APROX_STEPS = 20;
  static constexpr int T_APROX_STEPS = 20;
  static constexpr int CLOSEST_POINT_RECURSE_STEPS = 3;
  static constexpr int CLOSEST_POINT_LINEAR_STEPS = 20;

  Vector2 start{0};
  Vector2 control1{0};
  Vector2 control2{0};
  Vector2 end{0};

  Vector2 Sample(float t) const;

  /// 0 if there are no steps.
  float AproxLenght(int steps = LENGHT_APROX_STEPS) const;
  /// The parameter at a distance along the curve; above 1 for a distance past its end. Throws std::logic_error if there
  /// are no steps.
  float AproxT(float distance, int steps = T_APROX_STEPS) const;
  /// The parameter at a fraction of the length, for moving along the curve at an even speed.
  float Reparametrize(float t) const { return AproxT(AproxLenght() * t); }

  /// The parameter of the point that is nearest to `pos`. It samples the range, and then `recurseSteps` more times
  /// around the best sample.
  float ClosestFrac(Vector2 pos, float tStart = 0, float tEnd = 1,
                    int recurseSteps = CLOSEST_POINT_RECURSE_STEPS) const;
  Vector2 ClosestPoint(Vector2 pos) const { return Sample(ClosestFrac(pos)); }
};

}  // namespace game
