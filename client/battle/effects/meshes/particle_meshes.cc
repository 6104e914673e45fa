#include "client/battle/effects/meshes/particle_meshes.h"

#include <algorithm>

#include "engine/assets/codecs.h"
#include "engine/math/scalars.h"
#include "engine/math/vector_math.h"

namespace game {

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
