#pragma once

#include <memory>

#include "schemas/match_result.pb.h"
#include "simulation/entities/entity_set.h"
#include "simulation/sieges/objective.h"

namespace game {

class Faction;

/// Adds a copy of an objective set to the match for one faction, and raises Won or Lost when a deciding objective is
/// completed.
///
/// The manager owns the copy. It lives as long as its faction, which is freed with all entities when the match is
/// destroyed.
class ObjectiveManager {
 public:
  Event<IObjective*> Won;
  Event<IObjective*> Lost;

  ObjectiveManager(Faction* faction, EntitySet* entityLibrary, EntitySet* scene, const Entity& objectiveSet);

  /// A snapshot of the objectives' current state.
  core::ObjectivesResult GetObjectives() const;

 private:
  void Win(IObjective* reason) { Won.Raise(reason); }
  void Lose(IObjective* reason) { Lost.Raise(reason); }

  std::unique_ptr<Entity> objectiveSet_;
};

}  // namespace game
