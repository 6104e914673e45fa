#pragma once

#include "simulation/entities/entity_set.h"
#include "simulation/match/capabilities.h"
#include "simulation/math/rng.h"

namespace game {

/// The one generator of a match. All components that draw random numbers share it.
class RandomizationManager final : public RNG {
 public:
  RandomizationManager(int32_t seed, IReadOnlyEntitySet* entitySet);

  void Dispose();

 private:
  void OnEntityAdded(IReadOnlyEntitySet*, Entity* entity);
  void OnComponentAdded(Entity*, Component* component);

  IReadOnlyEntitySet* entitySet_;
};

}  // namespace game
