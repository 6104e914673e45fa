// The siege maps: who stands on them before a battle, and the rules of their own.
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

/// As many players as it has sides; one where nobody on it has a side.
int32_t GetMinimumPlayerCount(const core::Zoziz& zoziz);

// Copies of who stands on the map. They find their blueprints in the library.

std::vector<std::unique_ptr<Entity>> GetWorldZozizEntities(const core::Zoziz& zoziz, IReadOnlyEntitySet* entityLibrary);
/// The last one holds the map's own rules, if there are any.
std::vector<std::unique_ptr<Entity>> GetAllZozizEntities(const core::Zoziz& zoziz, IReadOnlyEntitySet* entityLibrary);

/// Finds what is wrong with the map. A match with errors couldn't be built, or couldn't survive.
std::vector<DataFinding> CheckZoziz(const core::Zoziz& zoziz, const std::string& place,
                                    const IReadOnlyEntitySet& blueprints);

/// Removes all that have the id.
void RemoveEntity(core::Zoziz* zoziz, std::string_view uid);

// These change every level that the map has for its entities, their riders, and the units that come out of them. Where
// an entity only shows the level of its blueprint, it gets one of its own, which starts at 1.

void MultiplyLevelComponents(core::Zoziz* zoziz, int32_t multiplier, const IReadOnlyEntitySet& entityLibrary);
void SetLevelForLevelComponents(core::Zoziz* zoziz, int32_t level, const IReadOnlyEntitySet& entityLibrary);

// ---- All maps. Of several with one id, the first counts.

/// None if there is no such map.
const core::Zoziz* GetZoziz(const core::ZozizLibrary& library, std::string_view id);
/// False if there is no such map.
bool DeleteZoziz(core::ZozizLibrary* library, std::string_view id);
/// Puts a copy with a new id before the map. None if there is no such map.
core::Zoziz* DuplicateZoziz(core::ZozizLibrary* library, std::string_view id);

}  // namespace game
