#pragma once

#include "simulation/match/capabilities.h"
#include "simulation/match/service_injector.h"
#include "simulation/math/rng.h"

namespace game {

/// The match's random number generator. It injects itself into every IRandomizer component.
class RandomizationManager final : public RNG {
 public:
  RandomizationManager(int32_t seed, IReadOnlyEntitySet* entities) : RNG(seed), injector_(entities, this) {}

  void Dispose() { injector_.Dispose(); }

 private:
  ServiceInjector<&IRandomizer::SetRandom> injector_;
};

}  // namespace game
