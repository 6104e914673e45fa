/*
 * Turns a set of particles into a strip mesh, with one rung across the path at each point and a
 * join between neighbouring rungs. The points are sorted in place, their path is measured, and a
 * second walk adds the rungs. Only the first side outlives a build, as the reference for the next
 * one.
 */
#include "client/battle/unused/ribbon.h"

#include <algorithm>
#include <functional>

#include "engine/math/scalars.h"
#include "engine/math/vector_math.h"

namespace game {

void Ribbon::BuildMesh(CachedData& data, MeshData* mesh) {
  std::vector<ParticleProperties>& points = data.Points;
  std::ranges::stable_sort(points, std::greater(), &ParticleProperties::Lifetime);
  float length = 0;
  for (size_t i = 1; i < points.size(); ++i) length += glm::distance(points[i - 1].Position, points[i].Position);

  float covered = 0;
  Vector3 lastSide = lastFrameYaxis_;
  for (size_t i = 1; i < points.size(); ++i) {
    const ParticleProperties& point = points[i];
    const Vector3 step = point.Position - points[i - 1].Position;
    // Each side agrees with the one before, so that the strip neither twists nor flips from frame to frame.
    Vector3 side = Normalized(glm::cross(Normalized(step), data.FaceNormal));
    if (glm::dot(side, lastSide) < 0) side = -side;
    // A step parallel to the face normal has no cross product to give a side, so the previous one
    // keeps the strip's width.
    if (side == Vector3(0)) side = lastSide;
    lastSide = side;

    const Vector3 reach = side * (point.Size / 2);
    if (i == 1) {
      lastFrameYaxis_ = side;
      AddRung(points[0].Position, reach, ToColor32(points[0].Color), {data.Tiling.x, 0}, mesh);
    }
    covered += glm::length(step);
    // The texture follows distance and not the point count: after steps of 1 and 3, the rungs lie
    // at 0, 0.25 and 1 of the tiling.
    AddRung(point.Position, reach, ToColor32(point.Color), data.Tiling * Vector2(1, Clamp01(covered / length)), mesh);
    JoinLastRungs(mesh);
  }
}

}  // namespace game
