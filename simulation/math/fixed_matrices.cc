#include "simulation/math/fixed_matrices.h"

#include <fmt/format.h>

namespace game {

FixedMatrix3x2 FixedMatrix3x2::CreateRotation(Fixed radians) {
  const Fixed c = Fixed::Cos(radians);
  const Fixed s = Fixed::Sin(radians);
  return {c, s, -s, c, 0, 0};
}

FixedMatrix3x2 FixedMatrix3x2::CreateTRS(const Fixed2& translation, Fixed radianAngle, const Fixed2& scale) {
  return CreateScale(scale) * CreateRotation(radianAngle) * CreateTranslation(translation);
}

FixedMatrix3x2 operator*(const FixedMatrix3x2& a, const FixedMatrix3x2& b) {
  const Fixed2 x = b.MultiplyVector({a.m00, a.m01});
  const Fixed2 y = b.MultiplyVector({a.m10, a.m11});
  const Fixed2 offset = b.MultiplyPoint(a.Offset());
  return {x.X, x.Y, y.X, y.Y, offset.X, offset.Y};
}

FixedMatrix3x2 FixedMatrix3x2::Inverse() const {
  const Fixed determinant = m00 * m11 - m01 * m10;
  if (determinant == Fixed::Zero) throw std::runtime_error("[FixedMatrix3x2] Unable to create inverse!");
  const Fixed inverse = 1 / determinant;
  return {m11 * inverse,
          -m01 * inverse,
          -m10 * inverse,
          m00 * inverse,
          (m10 * m21 - m11 * m20) * inverse,
          (m01 * m20 - m00 * m21) * inverse};
}

std::string FixedMatrix3x2::ToString() const {
  return fmt::format("{} {} {}\n{} {} {}\n", m00.ToString("n1"), m10.ToString("n1"), m20.ToString("n1"),
                     m01.ToString("n1"), m11.ToString("n1"), m21.ToString("n1"));
}

FixedMatrix4x3 FixedMatrix4x3::CreateXRotation(Fixed radians) {
  const Fixed c = Fixed::Cos(radians);
  const Fixed s = Fixed::Sin(radians);
  return CreateRotation(Fixed3::Right, {0, c, s}, {0, -s, c});
}

FixedMatrix4x3 FixedMatrix4x3::CreateYRotation(Fixed radians) {
  const Fixed c = Fixed::Cos(radians);
  const Fixed s = Fixed::Sin(radians);
  return CreateRotation({c, 0, -s}, Fixed3::Up, {s, 0, c});
}

FixedMatrix4x3 FixedMatrix4x3::CreateZRotation(Fixed radians) {
  const Fixed c = Fixed::Cos(radians);
  const Fixed s = Fixed::Sin(radians);
  return CreateRotation({c, s, 0}, {-s, c, 0}, Fixed3::Forward);
}

FixedMatrix4x3 FixedMatrix4x3::CreateRotationFromAngles(const Fixed3& radianEulerAngles) {
  // Fast path: most entities only rotate about Y.
  if (radianEulerAngles.Z == 0 && radianEulerAngles.X == 0) return CreateYRotation(radianEulerAngles.Y);
  return CreateZRotation(radianEulerAngles.Z) * CreateXRotation(radianEulerAngles.X) *
         CreateYRotation(radianEulerAngles.Y);
}

FixedMatrix4x3 FixedMatrix4x3::CreateRotation(const Fixed3& forward, const Fixed3& upReference) {
  const Fixed3 right = Fixed3::Cross(upReference, forward).Normalized();
  const Fixed3 up = Fixed3::Cross(forward, right).Normalized();
  return CreateRotation(right, up, forward);
}

FixedMatrix4x3 FixedMatrix4x3::CreateRotationFromAngleAxis(const Fixed3& axis, Fixed radianAngle) {
  const auto& [x, y, z] = axis;
  const Fixed s = Fixed::Sin(radianAngle);
  const Fixed c = Fixed::Cos(radianAngle);
  const auto diagonal = [c](Fixed square) { return square + c * (1 - square); };
  const auto offDiagonal = [c](Fixed product) { return product - c * product; };
  const Fixed xy = offDiagonal(x * y);
  const Fixed xz = offDiagonal(x * z);
  const Fixed yz = offDiagonal(y * z);
  return CreateRotation({diagonal(x * x), xy + z * s, xz - y * s},  //
                        {xy - z * s, diagonal(y * y), yz + x * s},  //
                        {xz + y * s, yz - x * s, diagonal(z * z)});
}

FixedMatrix4x3 FixedMatrix4x3::CreateFromToRotation(const Fixed3& from, const Fixed3& to) {
  return CreateRotateTowards(from, to, Fixed::MaxValue);
}

FixedMatrix4x3 FixedMatrix4x3::CreateRotateTowards(const Fixed3& from, const Fixed3& to, Fixed maxDelta) {
  Fixed3 axis;
  Fixed angle;
  Fixed3::CalculateAngleAxis(from, to, &axis, &angle);
  return CreateRotationFromAngleAxis(axis, Fixed::Min(angle, maxDelta));
}

FixedMatrix4x3 FixedMatrix4x3::CreateTRS(const Fixed3& translation, const Fixed3& radianEulerAngles,
                                         const Fixed3& scale) {
  // Bit-identical to scale * rotation * translation, in which only these products are rounded.
  const FixedMatrix4x3 rotation = CreateRotationFromAngles(radianEulerAngles);
  return {Fixed3(rotation.m00, rotation.m01, rotation.m02) * scale.X,
          Fixed3(rotation.m10, rotation.m11, rotation.m12) * scale.Y,
          Fixed3(rotation.m20, rotation.m21, rotation.m22) * scale.Z, translation};
}

FixedMatrix4x3 FixedMatrix4x3::CreateTRS(const FixedMatrix4x3& translation, const FixedMatrix4x3& rotation,
                                         const FixedMatrix4x3& scale) {
  return scale * rotation * translation;
}

FixedMatrix4x3 operator*(const FixedMatrix4x3& a, const FixedMatrix4x3& b) {
  return FixedMatrix4x3(b.MultiplyVector({a.m00, a.m01, a.m02}), b.MultiplyVector({a.m10, a.m11, a.m12}),
                        b.MultiplyVector({a.m20, a.m21, a.m22}), b.MultiplyPoint(a.Position()));
}

Fixed3 FixedMatrix4x3::EulerAngles() const {
  return {Fixed::Atan2(-m21, m11), Fixed::Atan2(-m02, m00), Fixed::Asin(m01)};
}

Fixed3 FixedMatrix4x3::Scale() const {
  return {Fixed3(m00, m10, m20).Magnitude(), Fixed3(m01, m11, m21).Magnitude(), Fixed3(m02, m12, m22).Magnitude()};
}

FixedMatrix4x3 FixedMatrix4x3::Inverse() const {
  // 2x2 minors of the Z or Y row and the translation row. The digits name the two columns.
  const Fixed z12 = m21 * m32 - m22 * m31;
  const Fixed z02 = m20 * m32 - m22 * m30;
  const Fixed z01 = m20 * m31 - m21 * m30;
  const Fixed y12 = m11 * m32 - m12 * m31;
  const Fixed y02 = m10 * m32 - m12 * m30;
  const Fixed y01 = m10 * m31 - m11 * m30;

  const Fixed3 cofactors(m11 * m22 - m12 * m21, -(m10 * m22 - m12 * m20), m10 * m21 - m11 * m20);
  const Fixed determinant = Fixed3::Dot({m00, m01, m02}, cofactors);
  if (determinant == Fixed::Zero) throw std::runtime_error("[FixedMatrix4x4] Unable to create inverse!");

  const Fixed inverse = 1 / determinant;
  return FixedMatrix4x3(Fixed3(cofactors.X, -(m01 * m22 - m02 * m21), m01 * m12 - m02 * m11) * inverse,
                        Fixed3(cofactors.Y, m00 * m22 - m02 * m20, -(m00 * m12 - m02 * m10)) * inverse,
                        Fixed3(cofactors.Z, -(m00 * m21 - m01 * m20), m00 * m11 - m01 * m10) * inverse,
                        Fixed3(-(m10 * z12 - m11 * z02 + m12 * z01), m00 * z12 - m01 * z02 + m02 * z01,
                               -(m00 * y12 - m01 * y02 + m02 * y01)) *
                            inverse);
}

FixedMatrix4x3 FixedMatrix4x3::Lerp(const FixedMatrix4x3& a, const FixedMatrix4x3& b, Fixed t) {
  const Fixed3 forward = Fixed3::Lerp(a.Forward(), b.Forward(), t).Normalized();
  const Fixed3 up = Fixed3::Lerp(a.Up(), b.Up(), t).Normalized();
  return CreateTRS(CreateTranslation(Fixed3::Lerp(a.Position(), b.Position(), t)), CreateRotation(forward, up),
                   CreateScale(Fixed3::Lerp(a.Scale(), b.Scale(), t)));
}

std::string FixedMatrix4x3::ToString() const {
  const auto line = [](Fixed x, Fixed y, Fixed z, Fixed translation) {
    return fmt::format("{} {} {} {}", x.ToString("n1"), y.ToString("n1"), z.ToString("n1"), translation.ToString("n1"));
  };
  return fmt::format("{}\n{}\n{}", line(m00, m10, m20, m30), line(m01, m11, m21, m31), line(m02, m12, m22, m32));
}

}  // namespace game
