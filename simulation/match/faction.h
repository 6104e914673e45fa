#pragma once

#include <optional>
#include <vector>

#include "simulation/entities/component_cache.h"
#include "simulation/entities/entity_set.h"
#include "simulation/physics/collider.h"
#include "simulation/sieges/objective_manager.h"

namespace game {

/// One side of a match: a player's, or the neutral one. Its members are the entities that are on that side now; they
/// come and go through their FactionMemberComponent.
class Faction : public EntitySet {
 public:
  /// A debug faction may win by command.
  Faction(int32_t identifier, bool debugFaction)
      : EntitySet(false), identifier_(identifier), debugFaction_(debugFaction) {}

  /// Gives the faction its own copy of the objectives. The constructor can't do that: some objectives look at
  /// once whether it is a player's faction, and it isn't one before the derived class is constructed, too.
  void AddObjectives(EntitySet* entityLibrary, EntitySet* scene, const Entity& objectiveSet);
  /// None if the faction never got any.
  std::optional<core::ObjectivesResult> GetObjectives() const;

  int32_t Identifier() const { return identifier_; }
  bool DebugFaction() const { return debugFaction_; }
  bool Won() const { return won_; }
  bool Lost() const { return lost_; }
  bool HasUnitsInScene() const;  // turrets don't count

  /// False if the faction opposes the other already.
  bool AddOpposingFaction(Faction* faction);
  const std::vector<Faction*>& OpposingFactions() const { return opposingFactions_; }
  IReadOnlyEntitySet* OpposingFactionMembers() { return &opposingFactionMembers_; }

  const ComponentCache<ICollider3D>& Colliders() const { return colliders_; }
  const ComponentCache<ICollider3D>& OpposingColliders() const { return opposingColliders_; }

  void Forfeit() { lost_ = true; }
  void DebugWin();

  /// Tells the members.
  void GameEnded(const core::MatchResult& result);

 private:
  void OnObjectivesLost(IObjective*) { lost_ = true; }
  void OnObjectivesWon(IObjective*) { won_ = true; }

  int32_t identifier_;
  bool debugFaction_;
  bool won_ = false;
  bool lost_ = false;
  std::vector<Faction*> opposingFactions_;
  CompoundEntitySet opposingFactionMembers_;
  ComponentCache<ICollider3D> colliders_{this};
  ComponentCache<ICollider3D> opposingColliders_{&opposingFactionMembers_};
  std::optional<ObjectiveManager> objectiveManager_;
};

}  // namespace game
