/*
 * Clamps, projects, measures and rotates vectors, and formats them as text. Signed angles take
 * their size from Angle and their sign from a perpendicular vector or a cross product. In 3D,
 * CalculateAngleAxis finds the axis and angle between two directions, and RotateTowards limits
 * that angle and applies it through a matrix.
 */
#include "simulation/math/fixed_vectors.h"

#include <fmt/format.h>

#include "simulation/math/fixed_matrices.h"

namespace game {

bool Fixed2::ClampMagnitude(Fixed2* v, Fixed max) {
  if (v->SqrMagnitude() <= max * max) return false;
  *v = v->Normalized() * max;
  return true;
}

Fixed2 Fixed2::Project(const Fixed2& normal) const {
  const Fixed sqrLength = normal.SqrMagnitude();
  return sqrLength == Fixed::Zero ? Zero : (normal * Dot(*this, normal)) / sqrLength;
}

Fixed Fixed2::SignedAngle(const Fixed2& from, const Fixed2& to) {
  // Cross() points clockwise of `from`. A dot product of exactly zero counts as positive, so Up to
  // Down gives Pi.
  return Angle(from, to) * (Dot(to, from.Cross()) < Fixed::Zero ? -1 : 1);
}

Fixed Fixed2::FullAngle(const Fixed2& from, const Fixed2& to) {
  const Fixed angle = SignedAngle(from, to);
  return angle < Fixed::Zero ? angle + Fixed::PiTimes2 : angle;
}

// Half the angle has the tangent radius / distance; both are doubled here.
Fixed Fixed2::AngularDiameter(Fixed distance, Fixed diameter) { return 2 * Fixed::Atan2(diameter, 2 * distance); }

// Turns the opposite way to SignedAngle, so bringing `from` round to `to` takes a rotation by
// -SignedAngle(from, to).
Fixed2 Fixed2::Rotate(Fixed radianAngle) const {
  const Fixed c = Fixed::Cos(radianAngle);
  const Fixed s = Fixed::Sin(radianAngle);
  return {X * c - Y * s, X * s + Y * c};
}

std::string Fixed2::ToString() const { return fmt::format("({}, {})", X.ToString("N4"), Y.ToString("N4")); }

Fixed3 Fixed3::ClampMagnitude(const Fixed3& v, Fixed min, Fixed max) {
  if (v == Zero) throw std::invalid_argument("[Fixed3] Zero vector has no direction!");
  return v.SqrMagnitude() < min * min ? v.Normalized() * min : ClampMagnitude(v, max);
}

Fixed Fixed3::SignedAngle(const Fixed3& from, const Fixed3& to, const Fixed3& planeNormal) {
  return Angle(from, to) * Fixed::Sign(Dot(planeNormal, Cross(from, to)));
}

// The axis serves as its own plane normal, so the angle isn't negative. Opposite vectors give a
// zero axis and a zero angle.
void Fixed3::CalculateAngleAxis(const Fixed3& from, const Fixed3& to, Fixed3* axis, Fixed* angle) {
  *axis = Cross(from, to);
  *angle = SignedAngle(from, to, *axis);
}

Fixed3 Fixed3::RotateTowards(const Fixed3& from, const Fixed3& to, Fixed maxDelta) {
  Fixed3 axis;
  Fixed angle;
  CalculateAngleAxis(from, to, &axis, &angle);
  return FixedMatrix4x3::CreateRotationFromAngleAxis(axis, Fixed::Clamp(angle, -maxDelta, maxDelta))
      .MultiplyVector(from);
}

// Each component is an angle that takes its own shorter way round, so this isn't a turn about a
// single axis.
Fixed3 Fixed3::LerpAngle(const Fixed3& from, const Fixed3& to, Fixed t) {
  return {Fixed::LerpAngle(from.X, to.X, t), Fixed::LerpAngle(from.Y, to.Y, t), Fixed::LerpAngle(from.Z, to.Z, t)};
}

std::string Fixed3::ToString() const { return fmt::format("({}, {}, {})", X.ToString(), Y.ToString(), Z.ToString()); }

std::string Fixed3::ToString(std::string_view format) const {
  return fmt::format("({}, {}, {})", X.ToString(format), Y.ToString(format), Z.ToString(format));
}

}  // namespace game
