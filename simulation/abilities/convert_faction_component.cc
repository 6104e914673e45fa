#include "simulation/abilities/convert_faction_component.h"

#include "simulation/entities/entity_extensions.h"
#include "simulation/match/faction_manager_interface.h"
#include "simulation/math/stored_fixed.h"

namespace game {

Fixed ConvertFactionComponent::Duration() const { return GetValueForLevel(Owner(), Stored().sduration()); }

void ConvertFactionComponent::SetSourceEntity(Entity* source) {
  ISourceEntityObserver::SetSourceEntity(source);
  MutableStored()->set_factionidentifier(GetFactionIdentifier(source));
}

void ConvertFactionComponent::OnExpired() {
  const int32_t id = Stored().factionidentifier();
  Faction* faction = FactionManager()->GetFaction(id);
  if (!faction) {
    throw std::runtime_error("[ConvertFactionComponent] Unable to find faction with identifier: " + std::to_string(id));
  }
  SetFaction(Owner(), faction);
}

}  // namespace game
