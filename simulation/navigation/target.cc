#include "simulation/navigation/target.h"

#include <algorithm>

#include "simulation/abilities/capabilities.h"
#include "simulation/entities/entity.h"
#include "simulation/entities/type_cache.h"

namespace game {

namespace {

bool IsAddedBy(const Entity* source, Component* component) {
  auto* observer = ComponentAs<ISourceEntityObserver>(component);
  return observer && observer->SourceEntity() == source;
}

bool IsMet(const core::TargetRequirement& requirement, const Entity* candidate, const Entity* self) {
  const ComponentType* type = GetComponentType(requirement);
  if (!type) return false;  // also where the requirement is inverted
  const auto counts = [&](Component* component) { return component->Type().Is(*type) && !IsAddedBy(self, component); };
  const bool has = requirement.excludeaddedbyme() ? candidate->TryGetComponent<Component>(counts) != nullptr
                                                  : candidate->HasComponent(type);
  return has != requirement.invert();
}

}  // namespace

bool Match(const core::Target& target, const Entity* candidate, const Entity* self) {
  return std::ranges::all_of(target.requirements(), [&](const core::TargetRequirement& requirement) {
    return IsMet(requirement, candidate, self);
  });
}

const ComponentType* GetComponentType(const core::TargetRequirement& requirement) {
  return TypeCache::Get(requirement.scomponenttype());
}

}  // namespace game
