#pragma once

#include <google/protobuf/any.pb.h>

#include <string_view>

#include "simulation/entities/component_type.h"

namespace game {

/// Looks up component types by their names in game data.
namespace TypeCache {

/// Takes a name such as "Game.Core.HealthComponent" or "Game.Core.IUnit". Returns null for an unknown name.
const ComponentType* Get(std::string_view name);

/// The class of a packed component. Null if the message is unset or isn't a component.
const ComponentType* GetPacked(const google::protobuf::Any& packed);

/// Registers all types on the first call. Look-ups by type work only after that.
void RequireTypes();

}  // namespace TypeCache

}  // namespace game
