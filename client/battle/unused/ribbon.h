#pragma once

#include "client/battle/effects/meshes/particle_mesher.h"

namespace game {

/// A strip through the particles, from the youngest to the oldest. Its texture's u runs across, and v along it.
///
///     Ribbon: {spawnRate: 30}
class Ribbon final : public ParticleMesher {
 private:
  void BuildMesh(CachedData& data, MeshData* mesh) override;

  Vector3 lastFrameYaxis_{0};  // the first segment's side in the last build
};

}  // namespace game
