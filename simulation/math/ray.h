#pragma once

#include "simulation/math/fixed_matrices.h"

namespace game {

/// A ray. Times along it are distances if the direction is normalised.
template <class Vector>
struct Ray {
  Vector Origin;
  Vector Direction;
  Vector DirectionFrac;  // 1 / Direction for each axis, or BigNumber where Direction is zero

  Ray(const Vector& origin, const Vector& direction) : Origin(origin), Direction(direction) {
    for (size_t axis = 0; axis < Vector::DIMENSIONS; ++axis) {
      const Fixed d = direction[axis];
      // Only positive values are capped. Don't fix this: recorded matches depend on it.
      DirectionFrac[axis] = d == Fixed::Zero ? Fixed::BigNumber : Fixed::Min(1 / d, Fixed::BigNumber);
    }
  }

  /// The direction isn't renormalised, so times along the ray stay the same.
  template <class Matrix>
  static Ray Transform(const Ray& ray, const Matrix& matrix) {
    return {matrix.MultiplyPoint(ray.Origin), matrix.MultiplyVector(ray.Direction)};
  }

  Vector GetPoint(Fixed dist) const { return Origin + Direction * dist; }
  Fixed GetDistOnRay(const Vector& point) const { return Vector::Dot(point - Origin, Direction); }
  /// The closest point on the ray's infinite line, which may lie behind the origin.
  Vector GetPoint(const Vector& point) const { return GetPoint(GetDistOnRay(point)); }
};

using Ray2D = Ray<Fixed2>;
using Ray3D = Ray<Fixed3>;

/// Where a ray enters a shape. A ray that starts inside hits at time 0, with its reversed direction as the normal. On a
/// miss the normal is zero, and the time depends on the kind of shape.
template <class Vector>
struct RayHit {
  bool isHit = false;
  Fixed time;
  Vector surfaceNormal;

  explicit operator bool() const { return isHit; }
};

using RayHit2D = RayHit<Fixed2>;
using RayHit3D = RayHit<Fixed3>;

}  // namespace game
