#include "simulation/navigation/target.h"

#include <algorithm>

#include "simulation/abilities/capabilities.h"
#include "simulation/entities/entity.h"
#include "simulation/entities/type_cache.h"
#include "simulation/math/stored_fixed.h"

namespace game {

namespace {

bool IsAddedBy(const Entity* source, Component* component) {
  auto* observer = ComponentAs<ISourceEntityObserver>(component);
  return observer && observer->SourceEntity() == source;
}

}  // namespace

Target::Target(const core::Target& stored) : priority_(stored.priority()) {
  const Fixed range = ToFixed(stored.srange());
  sqrRange_ = range > 0 ? range * range : Fixed::BigNumber;
  for (const core::TargetRequirement& requirement : stored.requirements()) {
    requirements_.push_back(
        {TypeCache::Get(requirement.scomponenttype()), requirement.invert(), requirement.excludeaddedbyme()});
  }
}

bool Target::Match(const Entity* candidate, const Entity* self) const {
  return std::ranges::all_of(requirements_,
                             [&](const Requirement& requirement) { return IsMet(requirement, candidate, self); });
}

bool Target::IsMet(const Requirement& requirement, const Entity* candidate, const Entity* self) {
  if (!requirement.Type) return false;  // even if the requirement is inverted
  const auto counts = [&](Component* component) {
    return component->Type().Is(*requirement.Type) && !IsAddedBy(self, component);
  };
  const bool has = requirement.ExcludeAddedByMe ? candidate->TryGetComponent<Component>(counts) != nullptr
                                                : candidate->HasComponent(requirement.Type);
  return has != requirement.Invert;
}

}  // namespace game
