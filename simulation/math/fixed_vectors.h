#pragma once

#include <string>
#include <string_view>

#include "simulation/math/fixed.h"

namespace game {

/// The operations that Fixed2 and Fixed3 share. `Vector` provides its components, arithmetic operators, `Dot` and
/// `Magnitude`.
///
/// The order of operations affects the last bits: each product in a sum is floored separately.
template <class Vector>
struct FixedVector {
  constexpr Fixed SqrMagnitude() const { return Vector::Dot(Self(), Self()); }
  Vector Normalized() const { return Normalize(Self()); }

  friend constexpr Vector& operator+=(Vector& a, const Vector& b) { return a = a + b; }
  friend constexpr Vector& operator-=(Vector& a, const Vector& b) { return a = a - b; }
  friend constexpr Vector operator*(Fixed scale, const Vector& v) { return v * scale; }

  static constexpr Vector Lerp(const Vector& from, const Vector& to, Fixed t) {
    return from + (to - from) * Fixed::Clamp01(t);
  }
  /// Zero for a vector that is too short to have a direction.
  static Vector Normalize(const Vector& v) {
    const Fixed magnitude = v.Magnitude();
    return magnitude <= Fixed::FromRaw(1024) ? Vector() : v / magnitude;
  }
  static Vector ClampMagnitude(const Vector& v, Fixed max) {
    return v.SqrMagnitude() > max * max ? v.Normalized() * max : v;
  }
  static Vector Project(const Vector& vector, const Vector& onNormal) {
    const Fixed sqrLength = onNormal.SqrMagnitude();
    return sqrLength < Fixed::SmallNumber ? Vector() : (onNormal * Vector::Dot(vector, onNormal)) / sqrLength;
  }
  static constexpr Vector Reflect(const Vector& direction, const Vector& normal) {
    return direction - (Vector::Dot(direction, normal) * normal) * 2;
  }
  /// From zero to Pi.
  static Fixed Angle(const Vector& from, const Vector& to) {
    return Fixed::Acos(Vector::Dot(from.Normalized(), to.Normalized()));
  }
  /// Returns whether the target was reached.
  static bool MoveTowards(Vector* current, const Vector& target, Fixed maxDistanceDelta) {
    const Vector difference = target - *current;
    const Fixed distance = difference.Magnitude();
    const bool reached = distance <= maxDistanceDelta || distance == Fixed::Zero;
    *current = reached ? target : *current + (difference / distance) * maxDistanceDelta;
    return reached;
  }

 private:
  constexpr const Vector& Self() const { return static_cast<const Vector&>(*this); }
};

/// A point or direction on the ground plane.
struct Fixed2 : FixedVector<Fixed2> {
  Fixed X, Y;

  static const Fixed2 Zero, One, Up, Down, Right, Left;

  constexpr Fixed2() = default;
  constexpr Fixed2(Fixed x, Fixed y) : X(x), Y(y) {}

  static constexpr size_t DIMENSIONS = 2;
  constexpr Fixed operator[](size_t axis) const { return axis == 0 ? X : Y; }
  constexpr Fixed& operator[](size_t axis) { return axis == 0 ? X : Y; }

  friend constexpr bool operator==(const Fixed2& a, const Fixed2& b) { return a.X == b.X && a.Y == b.Y; }
  friend constexpr Fixed2 operator+(const Fixed2& a, const Fixed2& b) { return {a.X + b.X, a.Y + b.Y}; }
  friend constexpr Fixed2 operator-(const Fixed2& a, const Fixed2& b) { return {a.X - b.X, a.Y - b.Y}; }
  friend constexpr Fixed2 operator*(const Fixed2& a, const Fixed2& b) { return {a.X * b.X, a.Y * b.Y}; }
  friend constexpr Fixed2 operator*(const Fixed2& v, Fixed scale) { return {v.X * scale, v.Y * scale}; }
  friend constexpr Fixed2 operator/(const Fixed2& v, Fixed divisor) { return {v.X / divisor, v.Y / divisor}; }

  static constexpr Fixed Dot(const Fixed2& a, const Fixed2& b) { return a.X * b.X + a.Y * b.Y; }
  static constexpr Fixed2 Min(const Fixed2& a, const Fixed2& b) { return {Fixed::Min(a.X, b.X), Fixed::Min(a.Y, b.Y)}; }
  static constexpr Fixed2 Max(const Fixed2& a, const Fixed2& b) { return {Fixed::Max(a.X, b.X), Fixed::Max(a.Y, b.Y)}; }

  using FixedVector::ClampMagnitude;
  /// Returns whether the vector was shortened.
  static bool ClampMagnitude(Fixed2* v, Fixed max);
  using FixedVector::Project;
  /// Unlike the static overload, this one also projects onto very short normals.
  Fixed2 Project(const Fixed2& normal) const;
  /// May throw if the vector is so long that its squared length overflows.
  Fixed Magnitude() const { return Fixed::Sqrt(SqrMagnitude()); }
  /// From -Pi to Pi, positive when turning clockwise.
  static Fixed SignedAngle(const Fixed2& from, const Fixed2& to);
  /// Like SignedAngle, but from zero to 2 Pi.
  static Fixed FullAngle(const Fixed2& from, const Fixed2& to);
  /// The angle that an object of this diameter subtends at this distance.
  static Fixed AngularDiameter(Fixed distance, Fixed diameter);
  /// The vector rotated clockwise by 90 degrees.
  constexpr Fixed2 Cross() const { return {Y, -X}; }
  /// Counter-clockwise.
  Fixed2 Rotate(Fixed radianAngle) const;
  constexpr struct Fixed3 X0Y() const;

  std::string ToString() const;
};

/// A point or direction in space, with Y up.
struct Fixed3 : FixedVector<Fixed3> {
  Fixed X, Y, Z;

  static const Fixed3 Zero, One, Forward, Back, Up, Down, Right, Left;

  constexpr Fixed3() = default;
  constexpr Fixed3(Fixed x, Fixed y, Fixed z) : X(x), Y(y), Z(z) {}

  static constexpr size_t DIMENSIONS = 3;
  constexpr Fixed operator[](size_t axis) const { return axis == 0 ? X : axis == 1 ? Y : Z; }
  constexpr Fixed& operator[](size_t axis) { return axis == 0 ? X : axis == 1 ? Y : Z; }

  friend constexpr bool operator==(const Fixed3& a, const Fixed3& b) { return a.X == b.X && a.Y == b.Y && a.Z == b.Z; }
  friend constexpr Fixed3 operator+(const Fixed3& a, const Fixed3& b) { return {a.X + b.X, a.Y + b.Y, a.Z + b.Z}; }
  friend constexpr Fixed3 operator-(const Fixed3& a, const Fixed3& b) { return {a.X - b.X, a.Y - b.Y, a.Z - b.Z}; }
  friend constexpr Fixed3 operator*(const Fixed3& a, const Fixed3& b) { return {a.X * b.X, a.Y * b.Y, a.Z * b.Z}; }
  friend constexpr Fixed3 operator*(const Fixed3& v, Fixed scale) { return {v.X * scale, v.Y * scale, v.Z * scale}; }
  friend constexpr Fixed3 operator/(const Fixed3& v, Fixed divisor) {
    return {v.X / divisor, v.Y / divisor, v.Z / divisor};
  }

  static constexpr Fixed Dot(const Fixed3& a, const Fixed3& b) { return a.X * b.X + a.Y * b.Y + a.Z * b.Z; }
  static constexpr Fixed3 Cross(const Fixed3& a, const Fixed3& b) {
    return {a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X};
  }
  static constexpr Fixed3 Min(const Fixed3& a, const Fixed3& b) {
    return {Fixed::Min(a.X, b.X), Fixed::Min(a.Y, b.Y), Fixed::Min(a.Z, b.Z)};
  }
  static constexpr Fixed3 Max(const Fixed3& a, const Fixed3& b) {
    return {Fixed::Max(a.X, b.X), Fixed::Max(a.Y, b.Y), Fixed::Max(a.Z, b.Z)};
  }

  using FixedVector::ClampMagnitude;
  /// Throws std::invalid_argument for the zero vector.
  static Fixed3 ClampMagnitude(const Fixed3& v, Fixed min, Fixed max);
  /// Returns zero if the squared length overflows to a negative value.
  Fixed Magnitude() const {
    const Fixed square = SqrMagnitude();
    return square > Fixed::Zero ? Fixed::Sqrt(square) : Fixed::Zero;
  }
  static Fixed3 ProjectOnPlane(const Fixed3& vector, const Fixed3& planeNormal) {
    return vector - Project(vector, planeNormal);
  }
  /// Also zero for opposite vectors, for which the direction of rotation is undefined.
  static Fixed SignedAngle(const Fixed3& from, const Fixed3& to, const Fixed3& planeNormal);
  /// The axis is not normalised.
  static void CalculateAngleAxis(const Fixed3& from, const Fixed3& to, Fixed3* axis, Fixed* angle);
  static Fixed3 RotateTowards(const Fixed3& from, const Fixed3& to, Fixed maxDelta);
  static Fixed3 LerpAngle(const Fixed3& from, const Fixed3& to, Fixed t);

  constexpr Fixed2 XZ() const { return {X, Z}; }
  constexpr Fixed3 X0Z() const { return {X, 0, Z}; }

  std::string ToString() const;
  std::string ToString(std::string_view format) const;
};

inline constexpr Fixed2 Fixed2::Zero = {0, 0};
inline constexpr Fixed2 Fixed2::One = {1, 1};
inline constexpr Fixed2 Fixed2::Up = {0, 1};
inline constexpr Fixed2 Fixed2::Down = {0, -1};
inline constexpr Fixed2 Fixed2::Right = {1, 0};
inline constexpr Fixed2 Fixed2::Left = {-1, 0};

inline constexpr Fixed3 Fixed3::Zero = {0, 0, 0};
inline constexpr Fixed3 Fixed3::One = {1, 1, 1};
inline constexpr Fixed3 Fixed3::Forward = {0, 0, 1};
inline constexpr Fixed3 Fixed3::Back = {0, 0, -1};
inline constexpr Fixed3 Fixed3::Up = {0, 1, 0};
inline constexpr Fixed3 Fixed3::Down = {0, -1, 0};
inline constexpr Fixed3 Fixed3::Right = {1, 0, 0};
inline constexpr Fixed3 Fixed3::Left = {-1, 0, 0};

constexpr Fixed3 Fixed2::X0Y() const { return {X, 0, Y}; }

}  // namespace game

template <>
struct std::hash<game::Fixed2> {
  constexpr size_t operator()(const game::Fixed2& v) const noexcept {
    return static_cast<uint32_t>(v.X.RawValue ^ v.Y.RawValue);
  }
};

template <>
struct std::hash<game::Fixed3> {
  constexpr size_t operator()(const game::Fixed3& v) const noexcept {
    return static_cast<uint32_t>(v.X.RawValue ^ v.Y.RawValue ^ v.Z.RawValue);
  }
};
