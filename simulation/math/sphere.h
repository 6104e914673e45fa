#pragma once

#include "simulation/math/boxes.h"

namespace game {

class Sphere {
 public:
  Sphere(const Fixed3& center, Fixed radius) : center_(center), radius_(radius) {}
  /// The radius grows with the largest scale of the matrix.
  Sphere(const FixedMatrix4x3& matrix, Fixed radius);
  Sphere(const Fixed3& position, const Fixed3& scale, Fixed radius);

  const Fixed3& Center() const { return center_; }
  Fixed Radius() const { return radius_; }

  /// The surface belongs to the sphere.
  bool Contains(const Fixed3& point) const;
  Fixed3 FindClosestPoint(const Fixed3& point) const;
  /// The ray's direction must have the length one. A miss has the time MaxValue.
  RayHit3D Raycast(const Ray3D& ray) const;
  bool IsOverlapping(const AABox& other) const { return Contains(other.FindClosestPoint(center_)); }
  bool IsOverlapping(const Box& other) const { return Contains(other.FindClosestPoint(center_)); }
  AABox GetBoundingAABox() const;

 private:
  Fixed3 center_;
  Fixed radius_;
};

}  // namespace game
