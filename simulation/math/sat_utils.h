#pragma once

#include <array>

#include "simulation/math/fixed_vectors.h"

/// The separating axis theorem: two convex shapes are disjoint if their projections onto some axis are disjoint.
namespace game::SATUtils {

struct Interval {
  Fixed min = Fixed::MaxValue;
  Fixed max = Fixed::MinValue;
};

/// The axis need not be normalised.
template <class Vector, size_t Count>
Interval Project(const Vector& axis, const std::array<Vector, Count>& points) {
  Interval interval;
  for (const Vector& point : points) {
    const Fixed distance = Vector::Dot(point, axis);
    interval.min = Fixed::Min(interval.min, distance);
    interval.max = Fixed::Max(interval.max, distance);
  }
  return interval;
}

constexpr bool IsInRange(Fixed value, Fixed min, Fixed max) { return value >= min && value <= max; }

/// Intervals that only touch count as overlapping.
constexpr bool AreOverlapping(const Interval& a, const Interval& b) {
  return IsInRange(b.min, a.min, a.max) || IsInRange(a.min, b.min, b.max);
}

template <class Vector, size_t Count>
bool AreOverlapping(const Vector& axis, const std::array<Vector, Count>& pointsA,
                    const std::array<Vector, Count>& pointsB) {
  return AreOverlapping(Project(axis, pointsA), Project(axis, pointsB));
}

}  // namespace game::SATUtils
