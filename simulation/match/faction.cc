/*
 * Keeps the outcome flags and the opponents of one side. The objective manager's Lost and Won
 * events set the flags, and nothing here lowers them again. The opponents' members are gathered in
 * a compound set, which feeds the opposing colliders and candidates. Opposition is recorded one
 * way, so each side has to add the other.
 */
#include "simulation/match/faction.h"

#include "simulation/entities/entity_extensions.h"
#include "simulation/match/capabilities.h"

namespace game {

void Faction::AddObjectives(EntitySet* entityLibrary, EntitySet* scene, const Entity& objectiveSet) {
  objectiveManager_.emplace(this, entityLibrary, scene, objectiveSet);
  objectiveManager_->Lost.Add<&Faction::OnObjectivesLost>(this);
  objectiveManager_->Won.Add<&Faction::OnObjectivesWon>(this);
}

std::optional<core::ObjectivesResult> Faction::GetObjectives() const {
  if (!objectiveManager_) return std::nullopt;
  return objectiveManager_->GetObjectives();
}

bool Faction::HasUnitsInScene() const {
  for (const Entity* member : *this) {
    if (IsUnit(member) && !IsTurret(member)) return true;
  }
  return false;
}

bool Faction::AddOpposingFaction(Faction* faction) {
  // The compound set doubles as the record of known opponents, which keeps duplicates out of the
  // vector.
  if (opposingFactionMembers_.Contains(faction)) return false;
  opposingFactions_.push_back(faction);
  return opposingFactionMembers_.AddSubset(faction);
}

void Faction::DebugWin() {
  if (!debugFaction_) throw std::runtime_error("[Faction] Only debug factions are allowed to use 'DebugWin'");
  won_ = true;
}

void Faction::GameEnded(const core::MatchResult& result) {
  for (Entity* member : *this) {
    for (auto* component : member->GetOwnComponents<IGameResultInteractor>()) component->GameEnded(result);
  }
}

}  // namespace game
