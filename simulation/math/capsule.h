#pragma once

#include "simulation/math/sphere.h"

namespace game {

class LineSegment3D {
 public:
  LineSegment3D(const Fixed3& a, const Fixed3& b);

  const Fixed3& A() const { return a_; }
  const Fixed3& B() const { return b_; }
  /// Zero for a segment without a length.
  const Fixed3& Direction() const { return direction_; }
  Fixed Length() const { return length_; }

  /// Times are fractions of the segment.
  Fixed3 GetPoint(Fixed time) const { return a_ + (direction_ * length_) * time; }
  /// The closest point of the segment.
  Fixed3 GetPoint(const Fixed3& point) const;
  Fixed3 GetPoint(const Ray3D& ray) const { return GetPoint(GetTime(ray)); }
  Fixed GetTime(const Fixed3& point) const;
  /// Where the segment comes closest to the ray's whole line; at its start when both are parallel.
  Fixed GetTime(const Ray3D& ray) const;
  Fixed GetSqrDistance(const Fixed3& point) const { return (GetPoint(point) - point).SqrMagnitude(); }
  Fixed GetDistance(const Fixed3& point) const { return Fixed::Sqrt(GetSqrDistance(point)); }

 private:
  Fixed3 a_, b_;
  Fixed3 direction_;
  Fixed length_;
};

/// All that is within a radius of an upright line. The height is that of the line, without the round caps; where it is
/// zero, the capsule is a sphere.
class Capsule {
 public:
  /// The radius grows with the larger horizontal scale of the matrix.
  Capsule(const FixedMatrix4x3& matrix, Fixed radius, Fixed height);
  Capsule(const Fixed3& position, const Fixed3& radianEulerAngles, const Fixed3& scale, Fixed radius, Fixed height);

  Fixed3 Center() const { return matrix_.Position(); }
  /// The centres of the round caps.
  const Fixed3& Top() const { return axis_.A(); }
  const Fixed3& Bottom() const { return axis_.B(); }
  Fixed Radius() const { return radius_; }
  Fixed3 Right() const { return matrix_.Right(); }
  Fixed3 Up() const { return matrix_.Up(); }
  Fixed3 Forward() const { return matrix_.Forward(); }

  /// Unlike that of a sphere, the surface lies outside.
  bool Contains(const Fixed3& point) const { return axis_.GetSqrDistance(point) < radius_ * radius_; }
  Fixed3 FindClosestPoint(const Fixed3& point) const;
  /// The ray's direction must have the length one. A miss has the time MaxValue.
  RayHit3D Raycast(const Ray3D& ray) const;
  AABox GetBoundingAABox() const;

 private:
  RayHit3D RaycastCaps(const Ray3D& ray) const;

  FixedMatrix4x3 matrix_;
  LineSegment3D axis_;
  Fixed radius_;
};

}  // namespace game
