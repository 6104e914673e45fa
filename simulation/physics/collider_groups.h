#pragma once

#include <array>

#include "simulation/entities/component_cache.h"
#include "simulation/physics/collider.h"

namespace game {

/// The colliders of a match, by group. A collider's groups are decided when it is added, and aren't updated if its
/// entity changes.
class ColliderGroups {
 public:
  enum class ID : int32_t {
    All,
    Obstacles,    // colliders of entities that are neither units nor environment
    Environment,  // may include units
  };

  explicit ColliderGroups(IReadOnlyEntitySet* entities);

  const ComponentCache<ICollider3D>& operator[](ID id) const { return caches_[static_cast<size_t>(id)]; }

  void Dispose();

 private:
  std::array<ComponentCache<ICollider3D>, 3> caches_;  // indexed by ID
};

}  // namespace game
