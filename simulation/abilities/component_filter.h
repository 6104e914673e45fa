#pragma once

#include <string>

namespace game {

class Entity;

/// Whether the entity has the component that the filter names. An empty filter accepts everything, also no entity; a
/// name that nothing has accepts nothing.
bool PassesComponentFilter(const Entity* entity, const std::string& filter);

}  // namespace game
