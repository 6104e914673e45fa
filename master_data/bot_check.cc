#include "master_data/bot_check.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>
#include <string>
#include <string_view>
#include <utility>

#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_set.h"
#include "simulation/units/deployment_components.h"
#include "simulation/units/houses.h"

namespace game {
namespace {

constexpr int BOT_UNITS_OF_EACH_KIND = 2;
constexpr std::string_view HEROES = "heroes", SQUADS = "squads", CONSTRUCTS = "constructs", ENGINES = "siege engines";

std::string_view GetKindOfUnit(const Entity* unit) {
  if (IsHero(unit)) return HEROES;
  if (IsConstruct(unit)) return CONSTRUCTS;
  return IsZozizEngine(unit) ? ENGINES : SQUADS;
}

bool CanBotPick(const Entity* unit) {
  const auto* inventory = unit->TryGetComponent<InventoryUnitComponent>();
  return inventory && !inventory->IsHidden();
}

/// A bot draws a house, and a second one that doesn't oppose it. If there is none, it takes the first one twice.
std::set<std::pair<core::House, core::House>> GetHousePairs(const core::BotEloTier& tier) {
  std::set<core::House> houses;
  for (int i = 0; i < tier.allowedhouses_size(); ++i) {
    if (core::House_IsValid(tier.allowedhouses(i))) houses.insert(tier.allowedhouses(i));
  }
  if (houses.empty()) houses.insert(core::NoHouse);
  std::set<std::pair<core::House, core::House>> pairs;
  for (const core::House first : houses) {
    std::set<core::House> seconds = houses;
    seconds.erase(first);
    seconds.erase(GetOpposingHouse(first));
    if (seconds.empty()) seconds.insert(first);
    for (const core::House second : seconds) pairs.insert(std::minmax(first, second));
  }
  return pairs;
}

/// Validates the ids of the tier's pool, and returns the units that a bot can pick from it.
std::vector<const Entity*> CheckPool(DataCheck* check, const core::BotEloTier& tier, const std::string& poolField) {
  std::vector<const Entity*> units;
  std::set<std::string> ids;
  for (int i = 0; i < tier.sunitpool_size(); ++i) {
    const std::string& id = tier.sunitpool(i);
    const std::string field = fmt::format("{}[{}]", poolField, i);
    const bool isNew = ids.insert(id).second;
    check->Require(isNew, field, fmt::format("names '{}' again, but an army can't have it twice", id));
    const Entity* unit = check->RequireBlueprint(field, id);
    if (!unit || !isNew) continue;
    DataCheck spawned("game", &check->Entities());
    spawned.CheckSpawned(*unit);
    check->Require(!spawned.HasErrors(), field, fmt::format("names '{}', which is only there to build others on", id));
    if (CanBotPick(unit)) units.push_back(unit);
  }
  return units;
}

void CheckArmies(DataCheck* check, const core::BotEloTier& tier, const std::vector<const Entity*>& units,
                 const std::string& poolField) {
  for (const auto& houses : GetHousePairs(tier)) {
    std::string names = core::House_Name(houses.first);
    if (houses.second != houses.first) names += " and " + core::House_Name(houses.second);
    for (const std::string_view kind : {HEROES, SQUADS, CONSTRUCTS, ENGINES}) {
      const auto count = std::ranges::count_if(units, [&](const Entity* unit) {
        return GetKindOfUnit(unit) == kind && (GetHouse(unit) == houses.first || GetHouse(unit) == houses.second);
      });
      check->Require(
          count >= BOT_UNITS_OF_EACH_KIND, poolField,
          fmt::format("needs {} {} for an army of {}, but has {}", BOT_UNITS_OF_EACH_KIND, kind, names, count));
    }
  }
}

}  // namespace

std::vector<DataFinding> CheckBotSettings(const core::BotSettings& settings, const IReadOnlyEntitySet& entities) {
  DataCheck check("game", &entities);
  check.Require(settings.elotiers_size() > 0, "botSettings.eloTiers", "is empty, so no bot can be made");
  check.Require(settings.difficultytiers_size() > 0, "botSettings.difficultyTiers", "is empty, so no bot can be made");
  std::set<core::RarityType> rarities;  // that have settings, or were reported
  for (const auto& each : settings.raritysettings()) rarities.insert(each.rarity());
  for (int i = 0; i < settings.elotiers_size(); ++i) {
    const std::string poolField = fmt::format("botSettings.eloTiers[{}].sUnitPool", i);
    const std::vector<const Entity*> units = CheckPool(&check, settings.elotiers(i), poolField);
    CheckArmies(&check, settings.elotiers(i), units, poolField);
    for (const Entity* unit : units) {
      check.Require(!rarities.insert(GetRarityType(unit)).second, "botSettings.raritySettings",
                    fmt::format("has none for the rarity of '{}'", unit->UID()));
    }
  }
  return check.Findings();
}

}  // namespace game
