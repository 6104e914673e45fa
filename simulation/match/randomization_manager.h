#pragma once

#include "simulation/entities/entity_set.h"
#include "simulation/match/capabilities.h"
#include "simulation/math/rng.h"

namespace game {

/// The match's random number generator. It injects itself into every IRandomizer component.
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
