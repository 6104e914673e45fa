#pragma once

#include "simulation/math/boxes.h"

namespace game {

class Sphere {
 public:
  Sphere(const Fixed3& center, Fixed radius) : center_(center), radius_(radius) {}
  /// The radius is multiplied by the largest scale of the matrix.
  Sphere(const FixedMatrix4x3& matrix, Fixed radius);
  Sphere(const Fixed3& position, const Fixed3& scale, Fixed radius);

  const Fixed3& Center() const { return center_; }
  Fixed Radius() const { return radius_; }

  /// A point on the surface is inside.
  bool Contains(const Fixed3& point) const;
  Fixed3 FindClosestPoint(const Fixed3& point) const;
  /// The ray's direction must be normalised. On a miss, the time is MaxValue.
  RayHit3D Raycast(const Ray3D& ray) const;
  bool IsOverlapping(const AABox& other) const { return Contains(other.FindClosestPoint(center_)); }
  bool IsOverlapping(const Box& other) const { return Contains(other.FindClosestPoint(center_)); }
  AABox GetBoundingAABox() const;

 private:
  Fixed3 center_;
  Fixed radius_;
};

}  // namespace game
