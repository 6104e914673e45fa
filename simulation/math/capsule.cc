#include "simulation/math/capsule.h"

namespace game {

LineSegment3D::LineSegment3D(const Fixed3& a, const Fixed3& b) : a_(a), b_(b), length_((b - a).Magnitude()) {
  if (length_ != Fixed::Zero) direction_ = (b - a) / length_;
}

Fixed3 LineSegment3D::GetPoint(const Fixed3& point) const {
  return a_ + direction_ * Fixed::Clamp(Fixed3::Dot(point - a_, direction_), 0, length_);
}

Fixed LineSegment3D::GetTime(const Fixed3& point) const {
  const Fixed distance = Fixed3::Dot(point - a_, direction_);
  if (distance <= Fixed::Zero) return 0;
  return distance >= length_ ? 1 : distance / length_;
}

Fixed LineSegment3D::GetTime(const Ray3D& ray) const {
  const Fixed cosine = Fixed3::Dot(direction_, ray.Direction);
  const Fixed denominator = 1 - cosine * cosine;
  if (denominator == Fixed::Zero) return 0;
  const Fixed3 fromRay = a_ - ray.Origin;
  const Fixed distance =
      (cosine * Fixed3::Dot(ray.Direction, fromRay) - Fixed3::Dot(direction_, fromRay)) / denominator;
  if (distance <= Fixed::Zero) return 0;
  return distance > length_ ? 1 : distance / length_;
}

Capsule::Capsule(const FixedMatrix4x3& matrix, Fixed radius, Fixed height)
    : matrix_(matrix),
      axis_(matrix * (Fixed3::Up * height * Fixed::Half), matrix * (Fixed3::Down * height * Fixed::Half)),
      radius_(radius * Fixed::Max(matrix.MultiplyVector(Fixed3::Right).Magnitude(),
                                  matrix.MultiplyVector(Fixed3::Forward).Magnitude())) {}

Capsule::Capsule(const Fixed3& position, const Fixed3& radianEulerAngles, const Fixed3& scale, Fixed radius,
                 Fixed height)
    : Capsule(FixedMatrix4x3::CreateTRS(position, radianEulerAngles, scale), radius, height) {}

Fixed3 Capsule::FindClosestPoint(const Fixed3& point) const {
  const Fixed3 onAxis = axis_.GetPoint(point);
  return onAxis + Fixed3::ClampMagnitude(point - onAxis, radius_);
}

RayHit3D Capsule::Raycast(const Ray3D& ray) const {
  if (Contains(ray.Origin)) return {true, 0, ray.Direction * -1};

  const Fixed3 axis = Top() - Bottom();
  const Fixed sqrHeight = axis.SqrMagnitude();
  if (sqrHeight == Fixed::Zero) return RaycastCaps(ray);

  // Project onto the plane perpendicular to the axis, where this becomes a test of a line against a circle.
  const Fixed3 fromBottom = ray.Origin - Bottom();
  const Fixed directionAlong = Fixed3::Dot(axis, ray.Direction) / sqrHeight;
  const Fixed originAlong = Fixed3::Dot(axis, fromBottom) / sqrHeight;
  const Fixed3 direction = ray.Direction - axis * directionAlong;
  const Fixed3 origin = fromBottom - axis * originAlong;
  const Fixed a = direction.SqrMagnitude();
  const Fixed b = Fixed3::Dot(direction, origin) * 2;
  const Fixed c = origin.SqrMagnitude() - radius_ * radius_;
  if (a == Fixed::Zero) return RaycastCaps(ray);

  const Fixed discriminant = b * b - (4 * a) * c;
  if (discriminant < Fixed::Zero) return {false, Fixed::MaxValue, Fixed3::Zero};
  const Fixed time = (-b - Fixed::Sqrt(discriminant)) / (2 * a);
  if (time < Fixed::Zero) return RaycastCaps(ray);  // a cap can be ahead if the ray starts above or below the body

  const Fixed along = time * directionAlong + originAlong;
  if (along < Fixed::Zero) return Sphere(Bottom(), radius_).Raycast(ray);
  if (along > Fixed::One) return Sphere(Top(), radius_).Raycast(ray);
  return {true, time, (ray.GetPoint(time) - (Bottom() + axis * along)).Normalized()};
}

RayHit3D Capsule::RaycastCaps(const Ray3D& ray) const {
  const RayHit3D bottom = Sphere(Bottom(), radius_).Raycast(ray);
  const RayHit3D top = Sphere(Top(), radius_).Raycast(ray);
  return top.time < bottom.time ? top : bottom;
}

AABox Capsule::GetBoundingAABox() const {
  AABox bounds(Center(), Fixed3::Zero);
  bounds.Encapsulate(Top());
  bounds.Encapsulate(Bottom());
  bounds.Grow(Fixed3::One * radius_ * 2);
  return bounds;
}

}  // namespace game
