/*
 * Clones the given objective set, assigns it to the faction, registers it with both entity sets
 * and then listens to its deciding objectives. A completion reaches Win or Lose, which pass the
 * objective on through Won or Lost.
 */
#include "simulation/sieges/objective_manager.h"

#include "simulation/entities/entity_extensions.h"

namespace game {

ObjectiveManager::ObjectiveManager(Faction* faction, EntitySet* entityLibrary, EntitySet* scene,
                                   const Entity& objectiveSet)
    : objectiveSet_(objectiveSet.Clone()) {
  SetFaction(objectiveSet_.get(), faction);
  entityLibrary->Register(objectiveSet_.get());
  scene->Register(objectiveSet_.get());
  for (IObjective* objective : objectiveSet_->GetOwnComponents<IObjective>()) {
    // Instant win takes precedence if both flags are set. Objectives with neither flag get no
    // listener here, but GetObjectives still reports them.
    if (objective->InstantWin()) {
      objective->Completed.Add<&ObjectiveManager::Win>(this);
    } else if (objective->InstantLose()) {
      objective->Completed.Add<&ObjectiveManager::Lose>(this);
    }
  }
}

core::ObjectivesResult ObjectiveManager::GetObjectives() const {
  core::ObjectivesResult result;
  for (const IObjective* objective : objectiveSet_->GetOwnComponents<IObjective>()) {
    objective->PackInto(result.add_sobjectives());
  }
  return result;
}

}  // namespace game
