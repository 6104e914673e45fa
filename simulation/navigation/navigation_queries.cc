// Entity queries and commands for activation, movement and taunting.
#include <fmt/format.h>

#include <stdexcept>

#include "simulation/entities/entity_extensions.h"
#include "simulation/navigation/activation_delay_component.h"
#include "simulation/navigation/flock_member_component.h"
#include "simulation/navigation/jump_component.h"
#include "simulation/navigation/target_components.h"

namespace game {

Fixed GetTotalActivationTime(const Entity* entity) {
  const auto* delay = entity->TryGetComponent<ActivationDelayComponent>();
  return delay ? delay->TotalActivationTime() : 0;
}

Fixed GetActivationEndTime(const Entity* entity) {
  const auto* delay = entity->TryGetComponent<ActivationDelayComponent>();
  return delay ? delay->EndActivatingTime() : 0;
}

Fixed GetFlockRadius(const Entity* entity) {
  const auto* member = entity->TryGetComponent<FlockMemberComponent>();
  return member ? member->Radius() : 0;
}

void Push(Entity* entity, const Fixed2& force) {
  if (auto* member = entity->TryGetComponent<FlockMemberComponent>()) member->Push(force);
}

void Jump(Entity* entity, const Fixed2& target) {
  auto* jumper = entity->TryGetComponent<JumpComponent>();
  if (!jumper) {
    throw std::runtime_error(
        fmt::format("[JumpingComponent] Entity '{0}' is unable to jump as it doesn't have a 'JumpComponent'",
                    GetDebugName(entity)));
  }
  jumper->Jump(target);
}

bool IsJumping(const Entity* entity) {
  const auto* jumper = entity->TryGetComponent<JumpComponent>();
  return jumper && jumper->IsJumping();
}

void GiveTaunt(Entity* entity, Fixed range) {
  entity->AddComponent<TauntComponent>(
      [&](TauntComponent* taunt) { *taunt->MutableStored()->mutable_srange() = ToStored(range); });
}

bool IsTaunted(const Entity* entity, Fixed sqrDistance) {
  const auto* taunt = entity->TryGetComponent<TauntComponent>();
  return taunt && sqrDistance <= taunt->Range() * taunt->Range();
}

}  // namespace game
