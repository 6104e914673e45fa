#include "simulation/combat/damage_owner_component.h"

#include "simulation/entities/entity_extensions.h"

namespace game {

Fixed DamageOwnerComponent::Power() const { return GetValueForLevel(Owner(), Stored().spower()); }

Fixed DamageOwnerComponent::ArmorPiercing() const { return GetValueForLevel(Owner(), Stored().sarmorpiercing()); }

}  // namespace game
