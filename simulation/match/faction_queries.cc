// Queries and setters for an entity's faction.
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/faction_member_component.h"

namespace game {

// Null can mean two things: the entity has no member component, or it hasn't joined a faction yet.
Faction* GetFaction(const Entity* entity) {
  const auto* member = entity->TryGetComponent<FactionMemberComponent>();
  return member ? member->Faction() : nullptr;
}

// Uses the id, which is known even before the entity joins its faction.
int32_t GetFactionIdentifier(const Entity* entity) {
  const auto* member = entity->TryGetComponent<FactionMemberComponent>();
  return member ? member->FactionID() : FactionMemberComponent::UNKNOWN_FACTION_ID;
}

bool IsFriendly(const Entity* entity, const Entity* other) { return IsFriendly(entity, GetFactionIdentifier(other)); }
bool IsFriendly(const Entity* entity, int32_t factionId) { return GetFactionIdentifier(entity) == factionId; }

bool IsOpponent(const Entity* entity, const Entity* other) { return IsOpponent(entity, GetFactionIdentifier(other)); }
// A frenzied entity is an opponent even to its own side, so it can be friendly and an opponent at
// once. Only the first entity is tested for frenzy, so swapping the two may change the answer.
bool IsOpponent(const Entity* entity, int32_t factionId) {
  return !IsFriendly(entity, factionId) || IsFrenzied(entity);
}

void SetFaction(Entity* entity, Faction* faction) {
  RequireComponent<FactionMemberComponent>(entity)->SetFaction(faction);
}

void InheritFaction(Entity* entity, const Entity* source) {
  if (Faction* faction = GetFaction(source)) SetFaction(entity, faction);
}

}  // namespace game
