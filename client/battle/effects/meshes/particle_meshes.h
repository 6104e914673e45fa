#pragma once

#include "client/battle/effects/meshes/particle_mesher.h"

namespace game {

/// A web of lines between the particles. They grow longer and thicker as two come nearer.
///
///     PlexusParticles:
///       maxDistance: 1
///       maxTotalConnections: 50          # the oldest particles get theirs first
///       thicknessMultiplier: 1           # of the smaller particle's size
///       thicknessDisplayThreshold: 0.1   # thinner ones are left out
///       connectionSpeed: 3
///       tintColor: "#FFD84A"
///       tintColorInfluence: 0
class PlexusParticles final : public ParticleMesher {
 public:
  void Describe(Fields& fields) override;

 private:
  void BuildMesh(CachedData& data, MeshData* mesh) override;
  void Connect(const ParticleProperties& from, const ParticleProperties& to, const CachedData& data,
               MeshData* mesh) const;
  Color32 Tint(Color color) const;

  float maxDistance_ = 1;
  int maxTotalConnections_ = 50;
  float thicknessMultiplier_ = 1;
  float thicknessDisplayThreshold_ = 0.1f;
  float connectionSpeed_ = 3;
  Color tintColor_;
  float tintColorInfluence_ = 0;
};

}  // namespace game
