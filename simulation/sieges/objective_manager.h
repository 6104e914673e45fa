#pragma once

#include <memory>

#include "schemas/match_result.pb.h"
#include "simulation/entities/entity_set.h"
#include "simulation/sieges/objective.h"

namespace game {

class Faction;

/// Puts a copy of a set of objectives into the match for one faction, and tells when they decide the match for it.
///
/// The manager owns the copy. It lives as long as its faction, which the match frees at its end with all entities.
class ObjectiveManager {
 public:
  Event<IObjective*> Won;
  Event<IObjective*> Lost;

  ObjectiveManager(Faction* faction, EntitySet* entityLibrary, EntitySet* scene, const Entity& objectiveSet);

  /// The objectives as they are now.
  core::ObjectivesResult GetObjectives() const;

 private:
  void Win(IObjective* reason) { Won.Raise(reason); }
  void Lose(IObjective* reason) { Lost.Raise(reason); }

  std::unique_ptr<Entity> objectiveSet_;
};

}  // namespace game
