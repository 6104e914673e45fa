#pragma once

#include <array>

#include "simulation/math/ray.h"

namespace game {

/// An axis-aligned rectangle or box. The boundary is excluded: shapes that only touch don't overlap.
template <class Vector>
struct AxisAligned {
  Vector Center;
  Vector Extents;  // half the size

  constexpr AxisAligned() = default;
  constexpr AxisAligned(const Vector& center, const Vector& size) : Center(center), Extents(size * Fixed::Half) {}

  constexpr Vector Size() const { return Extents * 2; }
  constexpr Vector Min() const { return Center - Extents; }
  constexpr Vector Max() const { return Center + Extents; }
  constexpr void SetSize(const Vector& size) { Extents = size * Fixed::Half; }
  constexpr void SetMin(const Vector& min) { SetMinMax(min, Max()); }
  constexpr void SetMax(const Vector& max) { SetMinMax(Min(), max); }
  constexpr void SetMinMax(const Vector& min, const Vector& max) {
    Extents = (max - min) * Fixed::Half;
    Center = min + Extents;
  }

  /// The size grows by the amount, half of it on each side.
  constexpr void Grow(const Vector& amount) { Extents += amount * Fixed::Half; }
  constexpr void Encapsulate(const Vector& point) { SetMinMax(Vector::Min(Min(), point), Vector::Max(Max(), point)); }
  constexpr void Encapsulate(const AxisAligned& other) {
    Encapsulate(other.Min());
    Encapsulate(other.Max());
  }

  bool Contains(const Vector& point) const;
  /// Unlike a point, another rectangle or box may touch the edge from within.
  bool Contains(const AxisAligned& other) const;
  bool IsOverlapping(const AxisAligned& other) const;
  Vector FindClosestPoint(const Vector& point) const;
  /// On a miss, the result holds the time at which the ray first leaves the range of an axis.
  RayHit<Vector> Raycast(const Ray<Vector>& ray) const;

  friend constexpr bool operator==(const AxisAligned&, const AxisAligned&) = default;
};

using AARectangle = AxisAligned<Fixed2>;
using AABox = AxisAligned<Fixed3>;

/// A unit square or cube, centred on the origin and transformed by a matrix.
template <class Vector, class Matrix>
class Oriented {
 public:
  Vector TransformPoint(const Vector& localPoint) const { return matrix_ * localPoint; }
  Vector InverseTransformPoint(const Vector& worldPoint) const { return inverseMatrix_ * worldPoint; }

  bool Contains(const Vector& point) const;
  Vector FindClosestPoint(const Vector& point) const;
  /// On a miss, the result holds the time at which the ray first leaves the range of an axis.
  RayHit<Vector> Raycast(const Ray<Vector>& ray) const;

 protected:
  using Corners = std::array<Vector, 1 << Vector::DIMENSIONS>;

  /// Throws std::runtime_error for a matrix without an inverse.
  explicit Oriented(const Matrix& matrix) : matrix_(matrix), inverseMatrix_(matrix.Inverse()) {}

  Corners WorldCorners() const;

  Matrix matrix_;
  Matrix inverseMatrix_;
};

/// An oriented rectangle on the ground plane. Unlike with AARectangle, touching counts as overlapping.
class Rectangle : public Oriented<Fixed2, FixedMatrix3x2> {
 public:
  explicit Rectangle(const FixedMatrix3x2& matrix);
  Rectangle(const Fixed2& position, Fixed radianAngle, const Fixed2& scale);

  Fixed2 Position() const { return matrix_.Offset(); }

  bool IsOverlapping(const Rectangle& other) const;
  bool IsOverlapping(const AARectangle& other) const;
  AARectangle ToAxisAligned() const;

 private:
  Fixed2 right_, up_;  // full-length edge vectors
};

/// An oriented box. Unlike with AABox, touching counts as overlapping.
class Box : public Oriented<Fixed3, FixedMatrix4x3> {
 public:
  explicit Box(const FixedMatrix4x3& matrix);
  Box(const Fixed3& position, const Fixed3& radianEulerAngles, const Fixed3& scale);

  Fixed3 Position() const { return matrix_.Position(); }
  /// Half-length edge vectors.
  Fixed3 XExtents() const { return matrix_.MultiplyVector(Fixed3::Right) * Fixed::Half; }
  Fixed3 YExtents() const { return matrix_.MultiplyVector(Fixed3::Up) * Fixed::Half; }
  Fixed3 ZExtents() const { return matrix_.MultiplyVector(Fixed3::Forward) * Fixed::Half; }

  bool IsOverlapping(const Box& other) const;
  bool IsOverlapping(const AABox& other) const;

  AABox GetBoundingAABox() const;
  AARectangle ProjectOnXZPlaneAxisAligned() const;
  /// A rectangle on the ground that covers the box, aligned with the box's longest edge.
  Rectangle ProjectOnXZPlane() const;

 private:
  std::array<Fixed3, 3> axes_;  // right, up and forward, normalised
};

}  // namespace game
