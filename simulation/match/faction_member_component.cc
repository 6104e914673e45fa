/*
 * Keeps an entity's faction id, its place in the faction's member set and its observers in step.
 * SetFaction moves the entity from the old set to the new one, then tells the observers and raises
 * the events. SetOwner listens to the entity, so that an observer added later hears of the current
 * faction too.
 */
#include "simulation/match/faction_member_component.h"

#include "simulation/match/faction.h"

namespace game {

void FactionMemberComponent::Load() {
  factionId_ = Stored().useoverridefactionid() ? Stored().overridefactionid() : NEUTRAL_FACTION_ID;
}

void FactionMemberComponent::Save(core::FactionMemberComponent* stored) const {
  const bool isNeutral = factionId_ == NEUTRAL_FACTION_ID;
  // The flag alone marks an entity as neutral. The 0 stored beside it is also a player's id, so
  // Load ignores the id while the flag is clear.
  stored->set_useoverridefactionid(!isNeutral);
  stored->set_overridefactionid(isNeutral ? 0 : factionId_);
}

void FactionMemberComponent::SetFaction(game::Faction* faction) {
  if (faction == faction_) return;
  if (faction_) faction_->Unregister(Owner());
  faction_ = faction;
  SetFactionID(faction ? faction->Identifier() : UNKNOWN_FACTION_ID);
  if (faction) faction->Register(Owner());
  for (auto* observer : Owner()->GetOwnComponents<IFactionObserver>()) observer->SetFaction(faction);
  FactionChanged.Raise(faction);
  Changed.Raise(this);
}

void FactionMemberComponent::SetOwner(Entity* owner) {
  if (Owner()) Owner()->Changed.Remove<&FactionMemberComponent::OnOwnerChanged>(this);
  ComponentOf::SetOwner(owner);
  if (owner) owner->Changed.Add<&FactionMemberComponent::OnOwnerChanged>(this);
}

void FactionMemberComponent::OnOwnerChanged(Entity*, EntityChange change, Component* component) {
  if (change != EntityChange::ComponentAdded) return;
  if (auto* observer = ComponentAs<IFactionObserver>(component)) observer->SetFaction(faction_);
}

void FactionMemberComponent::OnDeparture() {
  if (faction_) faction_->Unregister(Owner());
}

}  // namespace game
