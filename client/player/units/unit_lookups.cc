#include "client/player/units/unit_lookups.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <stdexcept>

#include "client/player/campaigns/cached_data_service.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/text/string_extensions.h"
#include "engine/app/app.h"
#include "master_data/unit_prices.h"
#include "master_data/unit_upgrades.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/units/level_component.h"

namespace game {
namespace {

Shared<dtos::inventory::Unit> GetOwnedUnit(std::string_view id) {
  return Services::Get<PlayerDataService>().Data().GetUnit(id);
}

const core::UnitUpgradeCost& RequireUpgradeCost(const Entity* entity, const core::UpgradeSettings& config,
                                                int32_t level) {
  const core::RarityType rarity = GetRarityType(entity);
  const core::UnitUpgradeCategory* category = GetCategory(config, rarity);
  if (category && level >= 1 && level <= category->costs_size()) return *GetUpgradeCost(config, rarity, level);
  throw std::invalid_argument(
      fmt::format("Unable to get cost for rarity {} with level {}.", core::RarityType_Name(rarity), level));
}

}  // namespace

UnitAvailabillity GetUnitAvailabillity(const Entity* entity) {
  if (!entity) return UnitAvailabillity::Unavailable;
  if (GetOwnedUnit(entity->UID())) return UnitAvailabillity::Owned;
  const std::optional<UnlockLocation> location =
      Services::Get<CachedDataService>().GetUnitUnlockLocation(entity->UID());
  if (!location) return UnitAvailabillity::Unavailable;
  return HasBeenReached(*location) ? UnitAvailabillity::InPool : UnitAvailabillity::Locked;
}

int32_t GetLevel(const Entity* entity) {
  if (const auto* level = entity->TryGetComponent<LevelComponent>()) return level->Level();
  const Shared<dtos::inventory::Unit> unit = GetOwnedUnit(entity->UID());
  return unit ? unit->level() : LevelComponent::MIN_LEVEL;
}

int32_t GetAvailableUpgradesCount(const Entity* entity, const core::UpgradeSettings& config) {
  const Shared<dtos::inventory::Unit> unit = GetOwnedUnit(entity->UID());
  if (!unit || unit->xp() == 0) return 0;

  // Catalysts are units too, whose experience is the number that the player holds.
  std::map<std::string, int64_t> spentById;
  const auto trySpend = [&](const std::string& id, int32_t amount) {
    const Shared<dtos::inventory::Unit> held = GetOwnedUnit(id);
    return held && (spentById[id] += amount) <= held->xp();
  };
  const int32_t level = GetLevel(entity);
  for (int32_t count = 0;; ++count) {
    const std::optional<UnitUpgrade> upgrade = GetNextUpgrade(entity, level + count, config);
    if (!upgrade || !trySpend(unit->id(), upgrade->Xp)) return count;
    const core::RankUpRequirement* rankUp = upgrade->RankUp;
    if (rankUp && !trySpend(rankUp->scatalysttype(), rankUp->scatalystcount())) return count;
  }
}

bool IsUpgradeAvailable(const Entity* entity, const core::UpgradeSettings& config) {
  return GetAvailableUpgradesCount(entity, config) > 0;
}

int32_t GetUpgradeXpCost(const Entity* entity, const core::UpgradeSettings& config) {
  return GetUpgradeXpCost(entity, config, GetLevel(entity));
}

int32_t GetUpgradeXpCost(const Entity* entity, const core::UpgradeSettings& config, int32_t unitLevel) {
  return RequireUpgradeCost(entity, config, unitLevel).costxp();
}

int32_t GetUpgradeCurrencyCost(const Entity* entity, const core::UpgradeSettings& config) {
  return RequireUpgradeCost(entity, config, GetLevel(entity)).costcurrency();
}

int32_t GetRank(const Entity* entity) { return GetRank(entity, GetLevel(entity)); }

const core::RankUpRequirement* GetCurrentRankUpRequirement(const Entity* entity) {
  return GetRankUpRequirementAt(entity, GetLevel(entity));
}

bool RequiresRankUp(const Entity* entity) { return GetCurrentRankUpRequirement(entity) != nullptr; }

const core::RankUpRequirement* GetRankUpRequirementForRank(const Entity* entity, int32_t rank) {
  const auto* requirements = GetRankUpRequirements(entity);
  if (!requirements || requirements->empty()) return nullptr;
  return &requirements->Get(std::clamp(rank, 0, requirements->size() - 1));
}

std::optional<std::string> GetInternalName(const Entity* entity) {
  std::string name = GetNameBase(entity).value_or("");
  if (name.empty()) return std::nullopt;
  if (const size_t separator = name.find_last_of("/_"); separator != std::string::npos) name.erase(0, separator + 1);
  return ToLowerCase(std::move(name));
}

std::optional<std::string> GetLorePath(const Entity* entity) {
  const std::string name = GetInternalName(entity).value_or("");
  if (name.empty()) return std::nullopt;
  return fmt::format("Lore/{0}_lore_", name);
}

int32_t GetLoreChaptersCount(const Entity* entity) {
  const std::optional<std::string> path = GetLorePath(entity);
  int32_t count = 0;
  while (path && App::Current().GetTranslations().HasTerm(fmt::format("{0}{1}_text", *path, count))) ++count;
  return count;
}

int32_t GetLoreChapterLevel(const Entity* entity, int32_t chapter) {
  const auto* requirements = GetRankUpRequirements(entity);
  const int32_t ranks = requirements ? requirements->size() : 0;
  const int32_t byRank = std::min(chapter, ranks);
  const int32_t level = byRank > 0 ? requirements->Get(byRank - 1).sunitlevel() + 1 : LevelComponent::MIN_LEVEL;
  return std::min(level + chapter - byRank, GetMaxLevel(entity));
}

int32_t GetLoreChaptersUnlocked(const Entity* entity) {
  int32_t unlocked = 0;
  while (unlocked < GetLoreChaptersCount(entity) && GetLoreChapterLevel(entity, unlocked) <= GetLevel(entity)) {
    ++unlocked;
  }
  return unlocked;
}

}  // namespace game
