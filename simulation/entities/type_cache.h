#pragma once

#include <google/protobuf/any.pb.h>

#include <string_view>

#include "simulation/entities/component_type.h"

namespace game {

/// The types of components by the names under which data knows them.
namespace TypeCache {

/// Takes a name such as "Game.Core.HealthComponent" or "Game.Core.IUnit"; none if nothing has it.
const ComponentType* Get(std::string_view name);

/// The class of a packed component; none if nothing is packed or it is a message of another kind.
const ComponentType* GetPacked(const google::protobuf::Any& packed);

/// Fills the cache, if that didn't happen yet. Before that no component is of any type.
void RequireTypes();

}  // namespace TypeCache

}  // namespace game
