#pragma once

#include "schemas/navigation.pb.h"
#include "simulation/entities/component_type.h"

namespace game {

class Entity;

/// Whether the candidate meets all requirements of the target. `self` is the unit that looks for one.
bool Match(const core::Target& target, const Entity* candidate, const Entity* self);

/// What the requirement is about; none if the name is unknown.
const ComponentType* GetComponentType(const core::TargetRequirement& requirement);

}  // namespace game
