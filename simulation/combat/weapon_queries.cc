// Entity queries and commands for weapons and area effects.
#include "simulation/combat/aim_group_component.h"
#include "simulation/combat/capabilities.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

// The widest area counts, not the sum: radii of 2 and 5 give 5. Without area effects the result is
// 0.
Fixed GetEffectRadius(const Entity* entity, int32_t level) {
  Fixed largest = 0;
  for (const auto* area : entity->GetComponents<IAreaEffect>()) largest = Fixed::Max(largest, area->GetRadius(level));
  return largest;
}

// An entity without an attack component has range 0.
Fixed GetAttackRange(const Entity* entity) {
  const auto* attack = entity->TryGetComponent<IAttackComponent>();
  return attack ? attack->Range() : 0;
}

// Without an aim group this does nothing, so callers need not check first. StartAiming and
// StopAiming behave the same way.
void SetAim(Entity* entity, const Fixed3& target) {
  if (auto* group = entity->TryGetComponent<AimGroupComponent>()) group->SetAim(target);
}

void StartAiming(Entity* entity) {
  if (auto* group = entity->TryGetComponent<AimGroupComponent>()) group->StartAiming();
}

void StopAiming(Entity* entity) {
  if (auto* group = entity->TryGetComponent<AimGroupComponent>()) group->StopAiming();
}

}  // namespace game
