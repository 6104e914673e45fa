#pragma once

#include <string>

namespace game {

class Entity;

/// Whether the entity has a component of the type that the filter names. An empty filter accepts everything, even null.
/// An unknown type name accepts nothing.
bool PassesComponentFilter(const Entity* entity, const std::string& filter);

}  // namespace game
