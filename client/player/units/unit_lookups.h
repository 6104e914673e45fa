// Questions about a unit whose answers depend on what the player owns and has reached. `entity` is a blueprint. Nothing
// is cached, so a screen that redraws gets fresh answers. `GetUnitCategory` is in protocol/armies.h.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace game {

class Entity;

namespace core {
class RankUpRequirement;
class UpgradeSettings;
}  // namespace core

enum class UnitAvailabillity {
  Unavailable,  // nothing awards it
  Locked,       // awarded by a place that the player hasn't reached
  InPool,       // can be won now
  Owned,
};

/// `Unavailable` for null.
UnitAvailabillity GetUnitAvailabillity(const Entity* entity);

// ---- Levels

/// The entity's own level if it has one, otherwise that of the player's unit, otherwise 1.
int32_t GetLevel(const Entity* entity);
/// How many upgrades in a row the unit's experience and the player's catalysts pay for. Soft currency doesn't count.
int32_t GetAvailableUpgradesCount(const Entity* entity, const core::UpgradeSettings& config);
bool IsUpgradeAvailable(const Entity* entity, const core::UpgradeSettings& config);

// The price of the upgrade from the current or the given level. They throw `std::invalid_argument` if there is none.
int32_t GetUpgradeXpCost(const Entity* entity, const core::UpgradeSettings& config);
int32_t GetUpgradeXpCost(const Entity* entity, const core::UpgradeSettings& config, int32_t unitLevel);
int32_t GetUpgradeCurrencyCost(const Entity* entity, const core::UpgradeSettings& config);

// ---- Ranks, which count from 0

int32_t GetRank(const Entity* entity);
/// The catalysts that the next upgrade takes. Null if it is a plain level-up.
const core::RankUpRequirement* GetCurrentRankUpRequirement(const Entity* entity);
bool RequiresRankUp(const Entity* entity);
/// The last requirement for a rank beyond the list. Null if the unit has no ranks.
const core::RankUpRequirement* GetRankUpRequirementForRank(const Entity* entity, int32_t rank);

// ---- Lore

/// "archer" for a unit whose name has the term "Units/Archer_name".
std::optional<std::string> GetInternalName(const Entity* entity);
/// What the terms of its chapters begin with.
std::optional<std::string> GetLorePath(const Entity* entity);
int32_t GetLoreChaptersCount(const Entity* entity);
/// The unit's level at which a chapter opens. The first is always open, and each rank opens the next. Those that are
/// left after the last rank, as all are of a unit without ranks, open at the levels that follow.
int32_t GetLoreChapterLevel(const Entity* entity, int32_t chapter);
int32_t GetLoreChaptersUnlocked(const Entity* entity);

}  // namespace game
