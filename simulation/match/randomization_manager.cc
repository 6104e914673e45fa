/*
 * Hands the generator to the IRandomizer components of an entity set. The constructor covers the
 * entities that are already there, and the two event handlers cover entities and components that
 * are added later.
 */
#include "simulation/match/randomization_manager.h"

namespace game {

RandomizationManager::RandomizationManager(int32_t seed, IReadOnlyEntitySet* entitySet)
    : RNG(seed), entitySet_(entitySet) {
  entitySet_->EntityAdded.Add<&RandomizationManager::OnEntityAdded>(this);
  entitySet_->ComponentAdded.Add<&RandomizationManager::OnComponentAdded>(this);
  for (Entity* entity : *entitySet_) OnEntityAdded(entitySet_, entity);
}

void RandomizationManager::OnEntityAdded(IReadOnlyEntitySet*, Entity* entity) {
  for (IRandomizer* randomizer : entity->GetComponents<IRandomizer>()) randomizer->SetRandom(this);
}

void RandomizationManager::OnComponentAdded(Entity*, Component* component) {
  if (auto* randomizer = ComponentAs<IRandomizer>(component)) randomizer->SetRandom(this);
}

// Uses the entity set, so it must run while that still exists.
void RandomizationManager::Dispose() {
  entitySet_->EntityAdded.Remove<&RandomizationManager::OnEntityAdded>(this);
  entitySet_->ComponentAdded.Remove<&RandomizationManager::OnComponentAdded>(this);
}

}  // namespace game
