#pragma once

#include <string>

#include "simulation/math/fixed_vectors.h"

namespace game {

// Points are row vectors, so a * b applies a first, then b. The first rows are the transformed axes, and the last row
// is the translation. A default-constructed matrix is all zero.

/// A 2D affine transform: translation, rotation and scale.
struct FixedMatrix3x2 {
  Fixed m00, m01;
  Fixed m10, m11;
  Fixed m20, m21;

  static const FixedMatrix3x2 Identity;

  constexpr FixedMatrix3x2() = default;
  constexpr FixedMatrix3x2(Fixed e00, Fixed e01, Fixed e10, Fixed e11, Fixed e20, Fixed e21)
      : m00(e00), m01(e01), m10(e10), m11(e11), m20(e20), m21(e21) {}

  static constexpr FixedMatrix3x2 CreateTranslation(const Fixed2& pos) { return {1, 0, 0, 1, pos.X, pos.Y}; }
  static constexpr FixedMatrix3x2 CreateScale(const Fixed2& scale) { return {scale.X, 0, 0, scale.Y, 0, 0}; }
  static FixedMatrix3x2 CreateRotation(Fixed radians);
  static FixedMatrix3x2 CreateTRS(const Fixed2& translation, Fixed radianAngle, const Fixed2& scale);

  constexpr Fixed2 Offset() const { return {m20, m21}; }
  /// Throws std::runtime_error if the matrix is singular.
  FixedMatrix3x2 Inverse() const;

  constexpr Fixed2 MultiplyVector(const Fixed2& v) const { return {v.X * m00 + v.Y * m10, v.X * m01 + v.Y * m11}; }
  constexpr Fixed2 MultiplyPoint(const Fixed2& v) const { return MultiplyVector(v) + Offset(); }

  friend constexpr bool operator==(const FixedMatrix3x2&, const FixedMatrix3x2&) = default;
  friend FixedMatrix3x2 operator*(const FixedMatrix3x2& a, const FixedMatrix3x2& b);
  friend constexpr Fixed2 operator*(const FixedMatrix3x2& matrix, const Fixed2& point) {
    return matrix.MultiplyPoint(point);
  }

  std::string ToString() const;
};

/// A 3D affine transform: translation, rotation and scale.
struct FixedMatrix4x3 {
  Fixed m00, m01, m02;
  Fixed m10, m11, m12;
  Fixed m20, m21, m22;
  Fixed m30, m31, m32;

  static const FixedMatrix4x3 Identity;

  constexpr FixedMatrix4x3() = default;
  constexpr FixedMatrix4x3(const Fixed3& x, const Fixed3& y, const Fixed3& z, const Fixed3& position)
      : m00(x.X),
        m01(x.Y),
        m02(x.Z),
        m10(y.X),
        m11(y.Y),
        m12(y.Z),
        m20(z.X),
        m21(z.Y),
        m22(z.Z),
        m30(position.X),
        m31(position.Y),
        m32(position.Z) {}

  static constexpr FixedMatrix4x3 CreateTranslation(const Fixed3& pos) {
    return {Fixed3::Right, Fixed3::Up, Fixed3::Forward, pos};
  }
  static constexpr FixedMatrix4x3 CreateScale(const Fixed3& scale) {
    return {{scale.X, 0, 0}, {0, scale.Y, 0}, {0, 0, scale.Z}, Fixed3::Zero};
  }
  static FixedMatrix4x3 CreateXRotation(Fixed radians);
  static FixedMatrix4x3 CreateYRotation(Fixed radians);
  static FixedMatrix4x3 CreateZRotation(Fixed radians);
  /// Rotates about Z, then X, then Y.
  static FixedMatrix4x3 CreateRotationFromAngles(const Fixed3& radianEulerAngles);
  static constexpr FixedMatrix4x3 CreateRotation(const Fixed3& right, const Fixed3& up, const Fixed3& forward) {
    return {right, up, forward, Fixed3::Zero};
  }
  /// Looks along `forward`, which isn't normalised here. If it is parallel to `upReference`, right and up are zero.
  static FixedMatrix4x3 CreateRotation(const Fixed3& forward, const Fixed3& upReference = Fixed3::Up);
  static FixedMatrix4x3 CreateRotationFromAngleAxis(const Fixed3& axis, Fixed radianAngle);
  static FixedMatrix4x3 CreateFromToRotation(const Fixed3& from, const Fixed3& to);
  static FixedMatrix4x3 CreateRotateTowards(const Fixed3& from, const Fixed3& to, Fixed maxDelta);
  static FixedMatrix4x3 CreateTRS(const Fixed3& translation, const Fixed3& radianEulerAngles, const Fixed3& scale);
  static FixedMatrix4x3 CreateTRS(const FixedMatrix4x3& translation, const FixedMatrix4x3& rotation,
                                  const FixedMatrix4x3& scale);

  constexpr Fixed3 Position() const { return {m30, m31, m32}; }
  Fixed3 EulerAngles() const;
  /// The lengths of the columns. They equal the original scale only if it is uniform or there is no rotation.
  Fixed3 Scale() const;
  Fixed3 Right() const { return MultiplyVector(Fixed3::Right).Normalized(); }
  Fixed3 Left() const { return MultiplyVector(Fixed3::Left).Normalized(); }
  Fixed3 Up() const { return MultiplyVector(Fixed3::Up).Normalized(); }
  Fixed3 Down() const { return MultiplyVector(Fixed3::Down).Normalized(); }
  Fixed3 Forward() const { return MultiplyVector(Fixed3::Forward).Normalized(); }
  Fixed3 Back() const { return MultiplyVector(Fixed3::Back).Normalized(); }
  /// Throws std::runtime_error if the matrix is singular.
  FixedMatrix4x3 Inverse() const;

  constexpr Fixed3 MultiplyVector(const Fixed3& v) const {
    return {v.X * m00 + v.Y * m10 + v.Z * m20, v.X * m01 + v.Y * m11 + v.Z * m21, v.X * m02 + v.Y * m12 + v.Z * m22};
  }
  constexpr Fixed3 MultiplyPoint(const Fixed3& v) const { return MultiplyVector(v) + Position(); }

  friend constexpr bool operator==(const FixedMatrix4x3&, const FixedMatrix4x3&) = default;
  friend FixedMatrix4x3 operator*(const FixedMatrix4x3& a, const FixedMatrix4x3& b);
  friend constexpr Fixed3 operator*(const FixedMatrix4x3& matrix, const Fixed3& point) {
    return matrix.MultiplyPoint(point);
  }

  /// Interpolates position, orientation and scale separately, not the matrix elements.
  static FixedMatrix4x3 Lerp(const FixedMatrix4x3& a, const FixedMatrix4x3& b, Fixed t);

  std::string ToString() const;
};

inline constexpr FixedMatrix3x2 FixedMatrix3x2::Identity = {1, 0, 0, 1, 0, 0};
inline constexpr FixedMatrix4x3 FixedMatrix4x3::Identity = {Fixed3::Right, Fixed3::Up, Fixed3::Forward, Fixed3::Zero};

}  // namespace game
