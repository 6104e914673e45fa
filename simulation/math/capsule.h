#pragma once

#include "simulation/math/sphere.h"

namespace game {

class LineSegment3D {
 public:
  LineSegment3D(const Fixed3& a, const Fixed3& b);

  const Fixed3& A() const { return a_; }
  const Fixed3& B() const { return b_; }
  /// Zero if the segment's length is zero.
  const Fixed3& Direction() const { return direction_; }
  Fixed Length() const { return length_; }

  /// `time` is a fraction of the segment: 0 at A, 1 at B.
  Fixed3 GetPoint(Fixed time) const { return a_ + (direction_ * length_) * time; }
  /// The closest point of the segment.
  Fixed3 GetPoint(const Fixed3& point) const;
  Fixed3 GetPoint(const Ray3D& ray) const { return GetPoint(GetTime(ray)); }
  Fixed GetTime(const Fixed3& point) const;
  /// The time at which the segment is closest to the ray's infinite line. Returns 0 if the two are parallel.
  Fixed GetTime(const Ray3D& ray) const;
  Fixed GetSqrDistance(const Fixed3& point) const { return (GetPoint(point) - point).SqrMagnitude(); }
  Fixed GetDistance(const Fixed3& point) const { return Fixed::Sqrt(GetSqrDistance(point)); }

 private:
  Fixed3 a_, b_;
  Fixed3 direction_;
  Fixed length_;
};

/// All points within a radius of a segment along the local up axis. The height is the segment's length and excludes the
/// round caps; with a height of zero the capsule is a sphere.
class Capsule {
 public:
  /// The radius is multiplied by the larger of the matrix's X and Z scales.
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

  /// Unlike in Sphere::Contains, a point on the surface is outside.
  bool Contains(const Fixed3& point) const { return axis_.GetSqrDistance(point) < radius_ * radius_; }
  Fixed3 FindClosestPoint(const Fixed3& point) const;
  /// The ray's direction must be normalised. On a miss, the time is MaxValue.
  RayHit3D Raycast(const Ray3D& ray) const;
  AABox GetBoundingAABox() const;

 private:
  RayHit3D RaycastCaps(const Ray3D& ray) const;

  FixedMatrix4x3 matrix_;
  LineSegment3D axis_;
  Fixed radius_;
};

}  // namespace game
