#include "client/battle/effects/meshes/particle_meshes.h"

#include <algorithm>
#include <functional>

#include "engine/assets/codecs.h"
#include "engine/math/scalars.h"
#include "engine/math/vector_math.h"

namespace game {

namespace {

/// Adds the two vertices across a strip.
void AddRung(Vector3 middle, Vector3 reach, Color32 color, Vector2 uv, MeshData* mesh) {
  mesh->Positions.insert(mesh->Positions.end(), {middle + reach, middle - reach});
  mesh->Colors.insert(mesh->Colors.end(), 2, color);
  mesh->Uv0.insert(mesh->Uv0.end(), {{0, uv.y, 0, 0}, {uv, 0, 0}});
}

void JoinLastRungs(MeshData* mesh) {
  const auto first = static_cast<uint32_t>(mesh->Positions.size() - 4);
  for (const uint32_t corner : {0u, 1u, 2u, 2u, 1u, 3u}) mesh->Indices.push_back(first + corner);
}

}  // namespace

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
    if (side == Vector3(0)) side = lastSide;
    lastSide = side;

    const Vector3 reach = side * (point.Size / 2);
    if (i == 1) {
      lastFrameYaxis_ = side;
      AddRung(points[0].Position, reach, ToColor32(points[0].Color), {data.Tiling.x, 0}, mesh);
    }
    covered += glm::length(step);
    AddRung(point.Position, reach, ToColor32(point.Color), data.Tiling * Vector2(1, Clamp01(covered / length)), mesh);
    JoinLastRungs(mesh);
  }
}

void PlexusParticles::Describe(Fields& fields) {
  ParticleMesher::Describe(fields);
  fields.Add("maxDistance", maxDistance_);
  fields.Add("maxTotalConnections", maxTotalConnections_);
  fields.Add("thicknessMultiplier", thicknessMultiplier_);
  fields.Add("thicknessDisplayThreshold", thicknessDisplayThreshold_);
  fields.Add("connectionSpeed", connectionSpeed_);
  fields.Add("tintColor", tintColor_);
  fields.Add("tintColorInfluence", tintColorInfluence_);
}

void PlexusParticles::BuildMesh(CachedData& data, MeshData* mesh) {
  if (maxDistance_ <= 0) return;
  for (size_t a = 0; a < data.Points.size(); ++a) {
    for (size_t b = a + 1; b < data.Points.size(); ++b) {
      if (std::ssize(mesh->Positions) / 4 >= maxTotalConnections_) return;
      Connect(data.Points[a], data.Points[b], data, mesh);
    }
  }
}

void PlexusParticles::Connect(const ParticleProperties& from, const ParticleProperties& to, const CachedData& data,
                              MeshData* mesh) const {
  const Vector3 way = to.Position - from.Position;
  const float nearness = 1 - glm::dot(way, way) / (maxDistance_ * maxDistance_);
  const float thickness = nearness * thicknessMultiplier_ * std::min(from.Size, to.Size);
  if (nearness < 0 || thickness < thicknessDisplayThreshold_) return;

  const Vector3 side = Normalized(glm::cross(Normalized(way), data.FaceNormal));
  AddRung(from.Position, side * thickness, Tint(from.Color), {data.Tiling.x, 0}, mesh);
  AddRung(from.Position + way * Clamp01(nearness * connectionSpeed_), side * thickness, Tint(to.Color), data.Tiling,
          mesh);
  mesh->Normals.insert(mesh->Normals.end(), {side, -side, side, -side});
  JoinLastRungs(mesh);
}

Color32 PlexusParticles::Tint(Color color) const {
  return ToColor32(
      Lerp(color, {tintColor_.r, tintColor_.g, tintColor_.b, color.a * tintColor_.a}, tintColorInfluence_));
}

}  // namespace game
