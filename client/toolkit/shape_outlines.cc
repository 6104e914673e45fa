/*
 * Breaks each shape into straight lines and circles for `DebugLines`. Boxes and rectangles become
 * faces of four corners, which stay in fixed-point numbers until an edge is drawn. Spheres consist
 * of circles, and capsules of circles, arcs and straight sides. Nothing is kept between calls.
 */
#include "client/toolkit/shape_outlines.h"

#include <array>
#include <cstddef>

#include "client/toolkit/fixed_conversions.h"
#include "engine/math/rotations.h"

namespace game {
namespace {

/// The corners of a face, in order around it.
using Face = std::array<Fixed3, 4>;

// Neighbouring corners differ in one coordinate only; in another order, `DrawFace` would draw
// diagonals.
Face GetLevelFace(const Fixed3& min, const Fixed3& max, Fixed y) {
  return {Fixed3{min.X, y, max.Z}, {max.X, y, max.Z}, {max.X, y, min.Z}, {min.X, y, min.Z}};
}

/// A level face of the cube around the origin with edges of length one.
Face GetUnitFace(Fixed y) { return GetLevelFace(Fixed3::One * -Fixed::Half, Fixed3::One * Fixed::Half, y); }

void DrawEdge(DebugLines& lines, const Fixed3& from, const Fixed3& to) {
  lines.DrawLine(ToVector3(from), ToVector3(to));
}

void DrawFace(DebugLines& lines, const Face& face) {
  // The remainder closes the loop: after corner 3, (3 + 1) % 4 leads back to corner 0.
  for (size_t i = 0; i < face.size(); ++i) DrawEdge(lines, face[i], face[(i + 1) % face.size()]);
}

void DrawBoxEdges(DebugLines& lines, const Face& top, const Face& bottom) {
  DrawFace(lines, top);
  DrawFace(lines, bottom);
  // Corner i of both faces must belong to the same upright edge. Faces from `GetLevelFace` with
  // the same bounds fulfil this, as the order there doesn't depend on `y`.
  for (size_t i = 0; i < top.size(); ++i) DrawEdge(lines, top[i], bottom[i]);
}

/// A ring around one end of the capsule's axis, and two arcs over the pole that lies in the direction `outward`.
void DrawCapsuleCap(DebugLines& lines, const Capsule& capsule, Vector3 center, Vector3 outward) {
  const float radius = static_cast<float>(capsule.Radius());
  lines.DrawCircle(center, ToVector3(capsule.Up()), radius);
  // Angle zero lies at the pole, so -90 to 90 covers just the half that bulges outward. The second
  // arc does the same in a plane at right angles to this one.
  lines.DrawCircle(center, LookRotation(ToVector3(capsule.Forward()), outward), radius, -90, 90);
  lines.DrawCircle(center, LookRotation(ToVector3(capsule.Right()), outward), radius, -90, 90);
}

void DrawRay(DebugLines& lines, const Fixed3& origin, const Fixed3& direction, float length) {
  lines.DrawLine(ToVector3(origin), ToVector3(origin) + ToVector3(direction) * length);
}

}  // namespace

void DrawDebugLines(DebugLines& lines, const AABox& box) {
  const Fixed3 min = box.Min();
  const Fixed3 max = box.Max();
  DrawBoxEdges(lines, GetLevelFace(min, max, max.Y), GetLevelFace(min, max, min.Y));
}

void DrawDebugLines(DebugLines& lines, const Box& box) {
  Face top = GetUnitFace(Fixed::Half);
  Face bottom = GetUnitFace(-Fixed::Half);
  // The unit cube reaches from -0.5 to 0.5, so on an axis where the box has size 4, a corner lands
  // 2 from the center, measured along the box's own axis.
  for (Fixed3& corner : top) corner = box.TransformPoint(corner);
  for (Fixed3& corner : bottom) corner = box.TransformPoint(corner);
  DrawBoxEdges(lines, top, bottom);
}

void DrawDebugLines(DebugLines& lines, const AARectangle& rectangle) {
  // `X0Y` moves the second flat coordinate to Z, which is where `GetLevelFace` reads it.
  DrawFace(lines, GetLevelFace(rectangle.Min().X0Y(), rectangle.Max().X0Y(), 0));
}

void DrawDebugLines(DebugLines& lines, const Rectangle& rectangle) {
  Face face = GetUnitFace(0);
  // The corner is reduced to X and Z for the flat transform, and its result is laid back on the
  // ground.
  for (Fixed3& corner : face) corner = rectangle.TransformPoint({corner.X, corner.Z}).X0Y();
  DrawFace(lines, face);
}

void DrawDebugLines(DebugLines& lines, const Sphere& sphere) {
  // A sphere looks the same from all sides, so the world's axes will do for its three circles.
  for (const Vector3 axis : {WORLD_FORWARD, WORLD_RIGHT, WORLD_UP}) {
    lines.DrawCircle(ToVector3(sphere.Center()), axis, static_cast<float>(sphere.Radius()));
  }
}

void DrawDebugLines(DebugLines& lines, const Capsule& capsule) {
  // Each side direction gives two lines, one radius to either side of the axis, so four in all.
  // `Top` and `Bottom` are the centers of the caps, and the outline reaches one radius beyond
  // them.
  for (const Fixed3& side : {capsule.Right(), capsule.Forward()}) {
    const Fixed3 offset = side * capsule.Radius();
    DrawEdge(lines, capsule.Top() + offset, capsule.Bottom() + offset);
    DrawEdge(lines, capsule.Top() - offset, capsule.Bottom() - offset);
  }
  const Vector3 up = ToVector3(capsule.Up());
  DrawCapsuleCap(lines, capsule, ToVector3(capsule.Top()), up);
  // The direction is reversed here, or the lower arcs would bend into the capsule.
  DrawCapsuleCap(lines, capsule, ToVector3(capsule.Bottom()), -up);
}

void DrawDebugLines(DebugLines& lines, const LineSegment3D& lineSegment) {
  DrawEdge(lines, lineSegment.A(), lineSegment.B());
}

void DrawDebugLines(DebugLines& lines, const Ray2D& ray, float length) {
  DrawRay(lines, ray.Origin.X0Y(), ray.Direction.X0Y(), length);
}

void DrawDebugLines(DebugLines& lines, const Ray3D& ray, float length) {
  DrawRay(lines, ray.Origin, ray.Direction, length);
}

}  // namespace game
