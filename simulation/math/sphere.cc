/*
 * Sphere geometry in fixed-point numbers. Containment and the early ray checks compare squared
 * lengths, so they need no square root. The overlap tests in the header also end in Contains,
 * given the point of a box closest to the centre.
 */
#include "simulation/math/sphere.h"

namespace game {

Sphere::Sphere(const FixedMatrix4x3& matrix, Fixed radius)
    : center_(matrix.Position()),
      radius_(radius * Fixed::Max(matrix.MultiplyVector(Fixed3::Right).Magnitude(),
                                  matrix.MultiplyVector(Fixed3::Up).Magnitude(),
                                  matrix.MultiplyVector(Fixed3::Forward).Magnitude())) {}

Sphere::Sphere(const Fixed3& position, const Fixed3& scale, Fixed radius)
    : Sphere(FixedMatrix4x3::CreateTRS(position, Fixed3::Zero, scale), radius) {}

bool Sphere::Contains(const Fixed3& point) const { return (point - center_).SqrMagnitude() <= radius_ * radius_; }

Fixed3 Sphere::FindClosestPoint(const Fixed3& point) const {
  return center_ + Fixed3::ClampMagnitude(point - center_, radius_);
}

RayHit3D Sphere::Raycast(const Ray3D& ray) const {
  const Fixed3 fromCenter = ray.Origin - center_;
  const Fixed c = fromCenter.SqrMagnitude() - radius_ * radius_;
  // A ray that starts inside hits at once, with a normal that points back along it. A start
  // exactly on the surface goes on to the quadratic.
  if (fromCenter.SqrMagnitude() < radius_ * radius_) return {true, 0, ray.Direction * -1};

  const RayHit3D miss = {false, Fixed::MaxValue, Fixed3::Zero};
  const Fixed b = 2 * Fixed3::Dot(fromCenter, ray.Direction);
  // Solves t² + bt + c = 0, which holds only for a normalised direction. From 5 away, straight at
  // a sphere of radius 3: b = -10, c = 16, discriminant 36, time 2.
  const Fixed discriminant = b * b - 4 * c;
  if (discriminant < Fixed::Zero) return miss;
  const Fixed time = (-b - Fixed::Sqrt(discriminant)) / 2;
  if (time < Fixed::Zero) return miss;
  return {true, time, (ray.GetPoint(time) - center_).Normalized()};
}

AABox Sphere::GetBoundingAABox() const {
  AABox bounds(center_, Fixed3::Zero);
  bounds.Grow(Fixed3::One * radius_ * 2);
  return bounds;
}

}  // namespace game
