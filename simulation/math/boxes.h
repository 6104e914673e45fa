#pragma once

#include <array>

#include "simulation/math/ray.h"

namespace game {

/// A rectangle or box along the axes. The inside ends before the edge: what only touches doesn't overlap.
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
  /// A miss has the time at which the ray first leaves the range of an axis.
  RayHit<Vector> Raycast(const Ray<Vector>& ray) const;

  friend constexpr bool operator==(const AxisAligned&, const AxisAligned&) = default;
};

using AARectangle = AxisAligned<Fixed2>;
using AABox = AxisAligned<Fixed3>;

/// The image under a matrix of the square or cube around the origin with edges of length one.
template <class Vector, class Matrix>
class Oriented {
 public:
  Vector TransformPoint(const Vector& localPoint) const { return matrix_ * localPoint; }
  Vector InverseTransformPoint(const Vector& worldPoint) const { return inverseMatrix_ * worldPoint; }

  bool Contains(const Vector& point) const;
  Vector FindClosestPoint(const Vector& point) const;
  /// A miss has the time at which the ray first leaves the range of an axis.
  RayHit<Vector> Raycast(const Ray<Vector>& ray) const;

 protected:
  using Corners = std::array<Vector, 1 << Vector::DIMENSIONS>;

  /// Throws std::runtime_error for a matrix without an inverse.
  explicit Oriented(const Matrix& matrix) : matrix_(matrix), inverseMatrix_(matrix.Inverse()) {}

  Corners WorldCorners() const;

  Matrix matrix_;
  Matrix inverseMatrix_;
};

/// A turned rectangle on the plane of the battlefield. Unlike those along the axes, it overlaps what it touches.
class Rectangle : public Oriented<Fixed2, FixedMatrix3x2> {
 public:
  explicit Rectangle(const FixedMatrix3x2& matrix);
  Rectangle(const Fixed2& position, Fixed radianAngle, const Fixed2& scale);

  Fixed2 Position() const { return matrix_.Offset(); }

  bool IsOverlapping(const Rectangle& other) const;
  bool IsOverlapping(const AARectangle& other) const;
  AARectangle ToAxisAligned() const;

 private:
  Fixed2 right_, up_;  // whole edges
};

/// A turned box. Unlike those along the axes, it overlaps what it touches.
class Box : public Oriented<Fixed3, FixedMatrix4x3> {
 public:
  explicit Box(const FixedMatrix4x3& matrix);
  Box(const Fixed3& position, const Fixed3& radianEulerAngles, const Fixed3& scale);

  Fixed3 Position() const { return matrix_.Position(); }
  /// Half edges.
  Fixed3 XExtents() const { return matrix_.MultiplyVector(Fixed3::Right) * Fixed::Half; }
  Fixed3 YExtents() const { return matrix_.MultiplyVector(Fixed3::Up) * Fixed::Half; }
  Fixed3 ZExtents() const { return matrix_.MultiplyVector(Fixed3::Forward) * Fixed::Half; }

  bool IsOverlapping(const Box& other) const;
  bool IsOverlapping(const AABox& other) const;

  AABox GetBoundingAABox() const;
  AARectangle ProjectOnXZPlaneAxisAligned() const;
  /// A rectangle on the ground that covers the box, turned as its longest edge is.
  Rectangle ProjectOnXZPlane() const;

 private:
  std::array<Fixed3, 3> axes_;  // right, up and forward, normalised
};

}  // namespace game
