#pragma once

#include <optional>
#include <vector>

#include "simulation/entities/component_cache.h"
#include "simulation/entities/entity_set.h"
#include "simulation/navigation/target_candidates.h"
#include "simulation/physics/collider.h"
#include "simulation/sieges/objective_manager.h"

namespace game {

/// One side of a match: a player's, or the neutral one. Its members are the entities currently on that side. They join
/// and leave through their FactionMemberComponent.
class Faction : public EntitySet {
 public:
  /// A debug faction may win by command.
  Faction(int32_t identifier, bool debugFaction)
      : EntitySet(false), identifier_(identifier), debugFaction_(debugFaction) {}

  /// Gives the faction its own copy of the objectives. This can't be done in the constructor: some objectives
  /// immediately test whether the faction is a PlayerFaction, which it isn't until the derived constructor runs.
  void AddObjectives(EntitySet* entityLibrary, EntitySet* scene, const Entity& objectiveSet);
  /// Returns nullopt if AddObjectives was never called.
  std::optional<core::ObjectivesResult> GetObjectives() const;

  int32_t Identifier() const { return identifier_; }
  bool DebugFaction() const { return debugFaction_; }
  bool Won() const { return won_; }
  bool Lost() const { return lost_; }
  bool HasUnitsInScene() const;  // turrets don't count

  /// Returns false if that faction is an opponent already.
  bool AddOpposingFaction(Faction* faction);
  const std::vector<Faction*>& OpposingFactions() const { return opposingFactions_; }
  IReadOnlyEntitySet* OpposingFactionMembers() { return &opposingFactionMembers_; }

  /// The members that may be targets, and those of the opposing factions.
  const std::vector<TargetCandidate>& Candidates() { return candidates_.Get(); }
  const std::vector<TargetCandidate>& OpposingCandidates() { return opposingCandidates_.Get(); }

  const ComponentCache<ICollider3D>& Colliders() const { return colliders_; }
  const ComponentCache<ICollider3D>& OpposingColliders() const { return opposingColliders_; }

  void Forfeit() { lost_ = true; }
  void DebugWin();

  /// Passes the result to the members' IGameResultInteractor components.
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
  TargetCandidates candidates_{this};
  TargetCandidates opposingCandidates_{&opposingFactionMembers_};
  std::optional<ObjectiveManager> objectiveManager_;
};

}  // namespace game
