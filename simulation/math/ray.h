#pragma once

#include "simulation/math/fixed_matrices.h"

namespace game {

/// A half-line. Times along it are distances when its direction has the length one.
template <class Vector>
struct Ray {
  Vector Origin;
  Vector Direction;
  Vector DirectionFrac;  // one divided by the direction on each axis, with a large number where the ray doesn't move

  Ray(const Vector& origin, const Vector& direction) : Origin(origin), Direction(direction) {
    for (size_t axis = 0; axis < Vector::DIMENSIONS; ++axis) {
      const Fixed d = direction[axis];
      // Only the positive side has a cap, and recorded matches rely on it.
      DirectionFrac[axis] = d == Fixed::Zero ? Fixed::BigNumber : Fixed::Min(1 / d, Fixed::BigNumber);
    }
  }

  /// The times stay what they were, because the direction isn't normalised.
  template <class Matrix>
  static Ray Transform(const Ray& ray, const Matrix& matrix) {
    return {matrix.MultiplyPoint(ray.Origin), matrix.MultiplyVector(ray.Direction)};
  }

  Vector GetPoint(Fixed dist) const { return Origin + Direction * dist; }
  Fixed GetDistOnRay(const Vector& point) const { return Vector::Dot(point - Origin, Direction); }
  /// The closest point of the whole line, also behind the origin.
  Vector GetPoint(const Vector& point) const { return GetPoint(GetDistOnRay(point)); }
};

using Ray2D = Ray<Fixed2>;
using Ray3D = Ray<Fixed3>;

/// Where a ray enters a shape. A ray that starts inside hits at once, with its own direction reversed as the normal.
/// What a miss leaves in the time differs from shape to shape; its normal is zero.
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
