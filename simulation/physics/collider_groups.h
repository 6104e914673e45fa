#pragma once

#include <array>

#include "simulation/entities/component_cache.h"
#include "simulation/physics/collider.h"

namespace game {

/// The live lists of the colliders in a match. A collider stays in its groups until it leaves the match, whatever
/// becomes of its owner.
class ColliderGroups {
 public:
  enum class ID : int32_t {
    All,
    Obstacles,    // of neither units nor the environment
    Environment,  // a unit can belong to it too
  };

  explicit ColliderGroups(IReadOnlyEntitySet* entities);

  const ComponentCache<ICollider3D>& operator[](ID id) const { return caches_[static_cast<size_t>(id)]; }

  void Dispose();

 private:
  std::array<ComponentCache<ICollider3D>, 3> caches_;  // by ID
};

}  // namespace game
