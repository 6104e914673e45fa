#include "simulation/abilities/component_filter.h"

#include "simulation/entities/entity.h"
#include "simulation/entities/type_cache.h"

namespace game {

bool PassesComponentFilter(const Entity* entity, const std::string& filter) {
  return filter.empty() || (entity && entity->HasComponent(TypeCache::Get(filter)));
}

}  // namespace game
