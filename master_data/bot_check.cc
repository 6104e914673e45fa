/*
 * Checks bot settings without generating an army: for each rating tier it validates the unit pool,
 * then counts whether the usable units are enough for each pair of houses that a bot can end up
 * with. `CheckBotSettings` runs both steps per tier and hands the units from `CheckPool` on to
 * `CheckArmies`. Problems gather in one `DataCheck`, so one finding doesn't keep the later ones
 * from being reported. The rules for picking, typing and pairing mirror `GenerateArmy`, and a
 * change there has to be made here too.
 */
#include "master_data/bot_check.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>
#include <string>
#include <string_view>
#include <utility>

#include "master_data/bot_generation.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_set.h"
#include "simulation/units/houses.h"

namespace game {
namespace {

using ArmyGeneration::UNITS_OF_EACH_TYPE;
using ArmyGeneration::UnitType;

// A type without a row here is never counted, so a new `UnitType` needs one.
constexpr std::pair<UnitType, std::string_view> UNIT_TYPE_NAMES[] = {{UnitType::Hero, "heroes"},
                                                                     {UnitType::Squad, "squads"},
                                                                     {UnitType::Construct, "constructs"},
                                                                     {UnitType::ZozizEngine, "siege engines"}};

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
    // An army takes units from either house without preference, so the order within a pair doesn't
    // matter and sorting merges (A, C) with (C, A). If A, B and C are allowed and A and B oppose
    // each other, (A, C) and (B, C) remain.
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
    // `GenerateArmy` erases every copy of an id it has picked. Counting a repeated one again would
    // make the pool look larger than it is.
    if (!unit || !isNew) continue;
    // What `CheckSpawned` reports stays in this temporary check. The caller gets a single finding
    // at the pool entry instead.
    DataCheck spawned("game", &check->Entities());
    spawned.CheckSpawned(*unit);
    check->Require(!spawned.HasErrors(), field, fmt::format("names '{}', which is only there to build others on", id));
    if (ArmyGeneration::CanPick(unit)) units.push_back(unit);
  }
  return units;
}

// Each unit has exactly one type, so the types never compete for units and can be counted one by
// one.
void CheckArmies(DataCheck* check, const core::BotEloTier& tier, const std::vector<const Entity*>& units,
                 const std::string& poolField) {
  for (const auto& houses : GetHousePairs(tier)) {
    std::string names = core::House_Name(houses.first);
    if (houses.second != houses.first) names += " and " + core::House_Name(houses.second);
    for (const auto& type : UNIT_TYPE_NAMES) {
      // Both houses count together, as in `GetUnit`: one hero from each is enough for the 2
      // needed, and so are two from the same house.
      const auto count = std::ranges::count_if(units, [&](const Entity* unit) {
        return ArmyGeneration::GetUnitType(unit) == type.first &&
               (GetHouse(unit) == houses.first || GetHouse(unit) == houses.second);
      });
      check->Require(
          count >= UNITS_OF_EACH_TYPE, poolField,
          fmt::format("needs {} {} for an army of {}, but has {}", UNITS_OF_EACH_TYPE, type.second, names, count));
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
      // The insertion succeeds only for a rarity that isn't in the set yet. A rarity without
      // settings is thus reported once over all tiers, for the first unit that has it.
      check.Require(!rarities.insert(GetRarityType(unit)).second, "botSettings.raritySettings",
                    fmt::format("has none for the rarity of '{}'", unit->UID()));
    }
  }
  return check.Findings();
}

}  // namespace game
