// Entity queries and commands for health, projectile hits and animation.
#include <fmt/format.h>

#include "simulation/combat/aim_target_component.h"
#include "simulation/combat/animation_component.h"
#include "simulation/combat/health_component.h"
#include "simulation/combat/projectile_absorber_component.h"
#include "simulation/entities/entity_extensions.h"

namespace game {
namespace {

AnimationComponent* RequireAnimation(const Entity* entity) {
  if (auto* animation = entity->TryGetComponent<AnimationComponent>()) return animation;
  throw std::runtime_error(
      fmt::format("[AnimationComponent] Unable to play animation: Entity '{0}' doesn't have a 'AnimationComponent'",
                  GetDebugName(entity)));
}

}  // namespace

Fixed GetHealth(const Entity* entity) {
  const auto* health = entity->TryGetComponent<HealthComponent>();
  return health ? health->Health() : 0;
}

Fixed GetMaxHealth(const Entity* entity) {
  const auto* health = entity->TryGetComponent<HealthComponent>();
  return health ? health->MaxHealth() : 0;
}

Fixed CalculateDamage(const Entity* entity, const DamageData& data) {
  const auto* health = entity->TryGetComponent<HealthComponent>();
  return health ? health->CalculateDamage(data) : 0;
}

bool TakeDamage(Entity* entity, const DamageData& data) {
  auto* health = entity->TryGetComponent<HealthComponent>();
  if (health) health->TakeDamage(data);
  return health != nullptr;
}

bool Heal(Entity* entity, Fixed amount) {
  auto* health = entity->TryGetComponent<HealthComponent>();
  if (health) health->Heal(amount);
  return health != nullptr;
}

Fixed GetHealthBarOffset(const Entity* entity) {
  const auto* health = entity->TryGetComponent<HealthComponent>();
  return health ? health->HealthBarOffset() : GetBounds(entity).Max().Y;
}

Fixed3 GetAimTarget(const Entity* entity, Fixed time) {
  const auto* target = entity->TryGetComponent<AimTargetComponent>();
  return target ? target->GetAimTarget(time) : GetBounds(entity).Center;
}

bool ProjectileHit(Entity* entity, const ProjectileHitData& hit) {
  auto* absorber = entity->TryGetComponent<ProjectileAbsorberComponent>();
  if (absorber) absorber->ProjectileHit(hit);
  return absorber != nullptr;
}

const core::AnimationData* PlayAnimation(Entity* entity, const std::string& animation, Fixed alternativeBlend,
                                         Fixed clipSpeed) {
  return RequireAnimation(entity)->PlayAnimation(animation, alternativeBlend, clipSpeed);
}

const core::AnimationData* PlayAnimationIn(Entity* entity, Fixed duration, const std::string& animation,
                                           Fixed alternativeBlend) {
  return RequireAnimation(entity)->PlayAnimationIn(duration, animation, alternativeBlend);
}

bool IsPlayingAnimation(const Entity* entity, const std::string& animation) {
  return RequireAnimation(entity)->IsPlaying(animation);
}

}  // namespace game
