/*
 * Answers geometric queries on rectangles and boxes. Axis-aligned shapes compare their minimum and
 * maximum per axis. Oriented shapes take a point or ray into local space, where they are the unit
 * square or cube around the origin, use the same helpers there and map the result back. Overlaps
 * with an oriented shape project the world corners on candidate separating axes; one axis with a
 * gap proves that the shapes are apart.
 */
#include "simulation/math/boxes.h"

#include <algorithm>

#include "simulation/math/sat_utils.h"

namespace game {
namespace {

/// The maximum corner of the unit square or cube centred on the origin.
template <class Vector>
constexpr Vector LocalMax() {
  return Vector::One * Fixed::Half;
}

// Strict on both ends: a point on the edge is outside, and a shape of zero size contains nothing.
template <class Vector>
bool IsInside(const Vector& point, const Vector& min, const Vector& max) {
  for (size_t axis = 0; axis < Vector::DIMENSIONS; ++axis) {
    if (point[axis] <= min[axis] || point[axis] >= max[axis]) return false;
  }
  return true;
}

template <class Vector>
Vector Clamp(const Vector& point, const Vector& min, const Vector& max) {
  Vector result;
  for (size_t axis = 0; axis < Vector::DIMENSIONS; ++axis) {
    result[axis] = Fixed::Clamp(point[axis], min[axis], max[axis]);
  }
  return result;
}

/// Slab test: the ray is inside the shape from its latest entry on any axis to its earliest exit.
template <class Vector>
RayHit<Vector> RaycastSlabs(const Ray<Vector>& ray, const Vector& min, const Vector& max) {
  // For a square from (0, 0) to (2, 2), origin (-1, 1) and direction (1, 0.5), DirectionFrac is
  // (1, 2): t1 is (1, -2) and t2 is (3, 2), so the ray enters at 1 on X and leaves at 2 on Y.
  const Vector t1 = (min - ray.Origin) * ray.DirectionFrac;
  const Vector t2 = (max - ray.Origin) * ray.DirectionFrac;
  const Vector entries = Vector::Min(t1, t2);
  const Vector exits = Vector::Max(t1, t2);
  size_t entryAxis = 0;
  Fixed exit = exits.X;
  for (size_t axis = 1; axis < Vector::DIMENSIONS; ++axis) {
    if (entries[axis] > entries[entryAxis]) entryAxis = axis;
    exit = Fixed::Min(exit, exits[axis]);
  }
  // Either the shape lies behind the ray, or the ray leaves one slab before it enters another. The
  // second value is then no hit distance.
  if (exit < Fixed::Zero || entries[entryAxis] > exit) return {false, exit, Vector::Zero};

  // Only the entry axis is set, so a new Vector must start at zero. Entering through the minimum
  // face gives -1, against the ray.
  Vector normal;
  normal[entryAxis] = t1[entryAxis] <= t2[entryAxis] ? -1 : 1;
  return {true, entries[entryAxis], normal};
}

// Don't reorder the corners: their order affects the rounding of the bounding box computed from them.
constexpr std::array<Fixed2, 4> LocalCorners(const Fixed2& half) {
  const auto [x, y] = half;
  return {Fixed2{-x, y}, {x, y}, {x, -y}, {-x, -y}};
}

constexpr std::array<Fixed3, 8> LocalCorners(const Fixed3& half) {
  const auto [x, y, z] = half;
  return {Fixed3{-x, y, z}, {x, y, z}, {x, y, -z}, {-x, y, -z}, {-x, -y, z}, {x, -y, z}, {x, -y, -z}, {-x, -y, -z}};
}

// Bit `axis` of the index selects the maximum: corner 5 (binary 101) has the maximum X and Z and
// the minimum Y.
template <class Vector>
std::array<Vector, 1 << Vector::DIMENSIONS> CornersOf(const AxisAligned<Vector>& shape) {
  std::array<Vector, 1 << Vector::DIMENSIONS> corners;
  for (size_t i = 0; i < corners.size(); ++i) {
    for (size_t axis = 0; axis < Vector::DIMENSIONS; ++axis) {
      corners[i][axis] = (i >> axis & 1) != 0 ? shape.Max()[axis] : shape.Min()[axis];
    }
  }
  return corners;
}

// The shape's projection on a world axis is just its minimum and maximum, so only the corners are
// projected. True means no gap on these axes, which alone doesn't prove an overlap.
template <class Vector, class Corners>
bool IsOverlappingAlongAxes(const AxisAligned<Vector>& shape, const Corners& corners) {
  for (size_t axis = 0; axis < Vector::DIMENSIONS; ++axis) {
    Vector direction;
    direction[axis] = 1;
    const SATUtils::Interval interval = {shape.Min()[axis], shape.Max()[axis]};
    if (!SATUtils::AreOverlapping(SATUtils::Project(direction, corners), interval)) return false;
  }
  return true;
}

}  // namespace

template <class Vector>
bool AxisAligned<Vector>::Contains(const Vector& point) const {
  return IsInside(point, Min(), Max());
}

// Unlike the test for a point, this includes the border: a shape contains itself.
template <class Vector>
bool AxisAligned<Vector>::Contains(const AxisAligned& other) const {
  for (size_t axis = 0; axis < Vector::DIMENSIONS; ++axis) {
    if (Min()[axis] > other.Min()[axis] || Max()[axis] < other.Max()[axis]) return false;
  }
  return true;
}

// Touching is no overlap: 0 to 2 and 2 to 4 are apart, 0 to 2 and 1 to 3 overlap.
template <class Vector>
bool AxisAligned<Vector>::IsOverlapping(const AxisAligned& other) const {
  for (size_t axis = 0; axis < Vector::DIMENSIONS; ++axis) {
    if (Min()[axis] >= other.Max()[axis] || Max()[axis] <= other.Min()[axis]) return false;
  }
  return true;
}

template <class Vector>
Vector AxisAligned<Vector>::FindClosestPoint(const Vector& point) const {
  return Clamp(point, Min(), Max());
}

template <class Vector>
RayHit<Vector> AxisAligned<Vector>::Raycast(const Ray<Vector>& ray) const {
  // From inside, the slab test would put the entry behind the origin, at a negative distance.
  // Report a hit at 0 that faces the ray instead.
  if (Contains(ray.Origin)) return {true, 0, ray.Direction * -1};
  return RaycastSlabs(ray, Min(), Max());
}

template struct AxisAligned<Fixed2>;
template struct AxisAligned<Fixed3>;

// On an unrotated axis with position 10 and scale 4, 11 becomes 0.25 and is inside, while 12
// becomes 0.5, on the edge, and is outside.
template <class Vector, class Matrix>
bool Oriented<Vector, Matrix>::Contains(const Vector& point) const {
  return IsInside(InverseTransformPoint(point), LocalMax<Vector>() * -1, LocalMax<Vector>());
}

// Clamping per axis in local space stays correct under unequal scales because the axes are
// perpendicular; a matrix with shear would break this.
template <class Vector, class Matrix>
Vector Oriented<Vector, Matrix>::FindClosestPoint(const Vector& point) const {
  return TransformPoint(Clamp(InverseTransformPoint(point), LocalMax<Vector>() * -1, LocalMax<Vector>()));
}

template <class Vector, class Matrix>
RayHit<Vector> Oriented<Vector, Matrix>::Raycast(const Ray<Vector>& ray) const {
  if (Contains(ray.Origin)) return {true, 0, ray.Direction * -1};
  RayHit<Vector> hit =
      RaycastSlabs(Ray<Vector>::Transform(ray, inverseMatrix_), LocalMax<Vector>() * -1, LocalMax<Vector>());
  // The matrix scales the normal too, so restore its length.
  hit.surfaceNormal = matrix_.MultiplyVector(hit.surfaceNormal).Normalized();
  return hit;
}

template <class Vector, class Matrix>
typename Oriented<Vector, Matrix>::Corners Oriented<Vector, Matrix>::WorldCorners() const {
  Corners corners = LocalCorners(LocalMax<Vector>());
  for (Vector& corner : corners) corner = TransformPoint(corner);
  return corners;
}

template class Oriented<Fixed2, FixedMatrix3x2>;
template class Oriented<Fixed3, FixedMatrix4x3>;

Rectangle::Rectangle(const FixedMatrix3x2& matrix)
    : Oriented(matrix), right_(matrix.MultiplyVector(Fixed2::Right)), up_(matrix.MultiplyVector(Fixed2::Up)) {}

Rectangle::Rectangle(const Fixed2& position, Fixed radianAngle, const Fixed2& scale)
    : Rectangle(FixedMatrix3x2::CreateTRS(position, radianAngle, scale)) {}

bool Rectangle::IsOverlapping(const Rectangle& other) const {
  const Corners corners = WorldCorners();
  const Corners otherCorners = other.WorldCorners();
  // Opposite sides are parallel, so two axes from each rectangle are enough.
  for (const Fixed2& axis : {right_, up_, other.right_, other.up_}) {
    if (!SATUtils::AreOverlapping(axis, corners, otherCorners)) return false;
  }
  return true;
}

bool Rectangle::IsOverlapping(const AARectangle& other) const {
  const Corners corners = WorldCorners();
  const Corners otherCorners = CornersOf(other);
  return IsOverlappingAlongAxes(other, corners) && SATUtils::AreOverlapping(right_, corners, otherCorners) &&
         SATUtils::AreOverlapping(up_, corners, otherCorners);
}

AARectangle Rectangle::ToAxisAligned() const {
  const Corners corners = WorldCorners();
  // Start at a corner: a start at the origin would pull the origin into the bounds.
  AARectangle bounds(corners[0], Fixed2::Zero);
  for (const Fixed2& corner : corners) bounds.Encapsulate(corner);
  return bounds;
}

Box::Box(const FixedMatrix4x3& matrix) : Oriented(matrix), axes_{matrix.Right(), matrix.Up(), matrix.Forward()} {}

Box::Box(const Fixed3& position, const Fixed3& radianEulerAngles, const Fixed3& scale)
    : Box(FixedMatrix4x3::CreateTRS(position, radianEulerAngles, scale)) {}

namespace {

/// Separating axis test: the three axes of each box, then the nine cross products of one axis from each.
bool AreOverlapping(const std::array<Fixed3, 8>& cornersA, const std::array<Fixed3, 3>& axesA,
                    const std::array<Fixed3, 8>& cornersB, const std::array<Fixed3, 3>& axesB) {
  const auto overlapOn = [&](const Fixed3& axis) { return SATUtils::AreOverlapping(axis, cornersA, cornersB); };
  if (!std::ranges::all_of(axesA, overlapOn) || !std::ranges::all_of(axesB, overlapOn)) return false;
  for (const Fixed3& a : axesA) {
    for (const Fixed3& b : axesB) {
      // Two boxes can be apart edge to edge, with a gap on none of the six face axes. Parallel
      // axes give a zero vector here, so the test relies on AreOverlapping finding no gap on it.
      if (!overlapOn(Fixed3::Cross(a, b))) return false;
    }
  }
  return true;
}

}  // namespace

bool Box::IsOverlapping(const Box& other) const {
  return AreOverlapping(WorldCorners(), axes_, other.WorldCorners(), other.axes_);
}

bool Box::IsOverlapping(const AABox& other) const {
  const Corners corners = WorldCorners();
  // An early exit that uses the stored bounds; the full test covers these three axes again.
  return IsOverlappingAlongAxes(other, corners) &&
         AreOverlapping(CornersOf(other), {Fixed3::Right, Fixed3::Up, Fixed3::Forward}, corners, axes_);
}

AABox Box::GetBoundingAABox() const {
  const Corners corners = WorldCorners();
  AABox bounds(corners[0], Fixed3::Zero);
  for (const Fixed3& corner : corners) bounds.Encapsulate(corner);
  return bounds;
}

AARectangle Box::ProjectOnXZPlaneAxisAligned() const {
  const Corners corners = WorldCorners();
  AARectangle bounds(corners[0].XZ(), Fixed2::Zero);
  for (const Fixed3& corner : corners) bounds.Encapsulate(corner.XZ());
  return bounds;
}

Rectangle Box::ProjectOnXZPlane() const {
  const Fixed2 x = XExtents().XZ();
  const Fixed2 y = YExtents().XZ();
  const Fixed2 z = ZExtents().XZ();
  const Fixed sx = x.SqrMagnitude();
  const Fixed sy = y.SqrMagnitude();
  const Fixed sz = z.SqrMagnitude();
  // The rectangle's up axis follows the longest flattened extent. On a tie for the longest, z is
  // taken.
  const Fixed2 longest = sx > sy && sx > sz ? x : sy > sx && sy > sz ? y : z;

  const Fixed angle = Fixed2::SignedAngle(longest, Fixed2::Up);
  // The corners are taken relative to the centre and turned back by the angle. They lie
  // symmetrically around the centre, so the size of their bounds is enough. An upright box that
  // measures 4 on X and 2 on Z gets a quarter turn and the size (2, 4).
  AARectangle bounds;
  for (const Fixed3& corner : WorldCorners()) bounds.Encapsulate((corner - Position()).XZ().Rotate(-angle));
  return Rectangle(Position().XZ(), angle, bounds.Size());
}

}  // namespace game
