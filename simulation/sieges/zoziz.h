// Functions for siege maps. A map holds the entities present at the start of a battle, and its special rules.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "schemas/sieges.pb.h"
#include "simulation/entities/data_check.h"
#include "simulation/entities/entity.h"

namespace game {

// ---- One map

/// An empty map with a new id.
core::Zoziz CreateZoziz();

/// The highest faction id on the map plus one, and at least 1.
int32_t GetMinimumPlayerCount(const core::Zoziz& zoziz);

// Copies of the map's entities. They look up their blueprints in `entityLibrary`.

std::vector<std::unique_ptr<Entity>> GetWorldZozizEntities(const core::Zoziz& zoziz, IReadOnlyEntitySet* entityLibrary);
/// The same entities, followed by the one that holds the map's special rules, if the map has it.
std::vector<std::unique_ptr<Entity>> GetAllZozizEntities(const core::Zoziz& zoziz, IReadOnlyEntitySet* entityLibrary);

/// Validates the map. An error means that a match on it would fail to start or would break later.
std::vector<DataFinding> CheckZoziz(const core::Zoziz& zoziz, const std::string& place,
                                    const IReadOnlyEntitySet& blueprints);

// ---- The map library. If several maps share an id, the first is used.

/// Returns null if there is no such map.
const core::Zoziz* GetZoziz(const core::ZozizLibrary& library, std::string_view id);

// ---- For an editor of maps. There is none so far, because maps are text files, so a new component needs nothing here.

/// Removes all entities with that id.
void RemoveEntity(core::Zoziz* zoziz, std::string_view uid);

// These change all levels stored in the map: of its entities, their riders and the units that they spawn. An entity
// that only inherits a level from its blueprint first gets its own LevelComponent, at level 1.

void MultiplyLevelComponents(core::Zoziz* zoziz, int32_t multiplier, const IReadOnlyEntitySet& entityLibrary);
void SetLevelForLevelComponents(core::Zoziz* zoziz, int32_t level, const IReadOnlyEntitySet& entityLibrary);

/// False if there is no such map.
bool DeleteZoziz(core::ZozizLibrary* library, std::string_view id);
/// Inserts a copy with a new id before the map, and returns the copy. Returns null if there is no such map.
core::Zoziz* DuplicateZoziz(core::ZozizLibrary* library, std::string_view id);

}  // namespace game
