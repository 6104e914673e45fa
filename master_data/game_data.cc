#include "master_data/game_data.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <set>

#include "master_data/bot_check.h"
#include "master_data/campaigns.h"
#include "master_data/event_schedule.h"
#include "master_data/key_contents.h"
#include "master_data/login_rewards.h"
#include "master_data/reward_keys.h"
#include "master_data/store_prices.h"
#include "master_data/value_check.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"
#include "simulation/match/game_model.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/navigation/jump_component.h"
#include "simulation/sieges/objective.h"
#include "simulation/sieges/zoziz.h"
#include "simulation/units/deployment_components.h"
#include "simulation/units/level_component.h"

namespace game {
namespace {

using Findings = std::vector<DataFinding>;

void Append(const Findings& more, Findings* findings) { findings->insert(findings->end(), more.begin(), more.end()); }

std::string Missing(const std::string& id) { return fmt::format("names '{}', which isn't there", id); }

/// Warns of entries with the same uID. Look-ups find the first one.
template <class Entries>
Findings CheckIds(const std::string& document, const std::string& field, const Entries& entries) {
  DataCheck check(document);
  std::set<std::string> ids;
  for (int i = 0; i < entries.size(); ++i) {
    check.SetEntry("'" + entries[i].uid() + "'", fmt::format("{}.{}[{}]", document, field, i));
    check.Advise(ids.insert(entries[i].uid()).second, "", "has the id of another one, which counts instead");
  }
  return check.Findings();
}

/// Whether the entity is an obstacle that could leave units no ground to stand on.
bool CanBlockWholeField(const Entity& blueprint) {
  constexpr Fixed MAX_EXTENT = 35;  // the navigation grid reaches 42 from the middle
  if (!IsNavigationBlocker(&blueprint)) return false;
  try {
    // Colliders cache their shape, which those of a frozen blueprint can't.
    const Fixed3 extents = GetBounds(blueprint.FlattenedCopy("").get()).Extents;
    return Fixed::Min(extents.X, extents.Z) > MAX_EXTENT;
  } catch (const std::runtime_error&) {
    return false;  // a template with an incomplete collider; the library has refused all others
  }
}

Findings CheckBlueprints(const EntityLibrary& entities) {
  DataCheck check("entities");
  check.SetPlacesOfBlueprints(entities);
  for (const Entity* entity : entities) {
    check.SetEntry(*entity);
    check.Require(!CanBlockWholeField(*entity), "", "is an obstacle as large as the battlefield");
    // The client shows the level of a blueprint, where it has one, instead of the level that the player has reached.
    check.Advise(!entity->HasComponent<InventoryUnitComponent>() || !entity->HasComponent<LevelComponent>(), "",
                 "has a LevelComponent, which hides the level of the player's own unit");
    check.Advise(!IsPower(entity) || GetDeployCooldown(entity, 0) > 0, "",
                 "is a power without a cooldown, so a player can cast it without limit");
    check.Advise(IsPower(entity) || !entity->HasComponent<InventoryUnitComponent>() || GetDeployAmount(entity) > 0, "",
                 "is a unit without a DeployAmount, so a player gets no card of it");
    check.Advise(!GetDeploymentOffsets(entity).empty(), "", "is a squad without offsets, so its card brings nobody");
  }
  return check.Findings();
}

Findings CheckGame(const core::GameConfig& game, const EntityLibrary& entities) {
  DataCheck check("game", &entities);
  const Fixed frameDuration = ToFixed(game.sframeduration());
  check.Require(frameDuration >= Fixed::SmallNumber && frameDuration <= 1, "sFrameDuration",
                "is no part of a second, so a match would get nowhere");
  for (const Entity* entity : entities) {
    const auto* jump = entity->TryGetOwnComponent<JumpComponent>();
    check.Advise(!jump || jump->LandTime() >= frameDuration, "sFrameDuration",
                 fmt::format("is longer than '{}' takes to land, so it may hang in the air", entity->UID()));
  }
  return check.Findings();
}

/// Starts a match on each map. That finds what only its entities together get wrong, such as obstacles that leave no
/// free ground, or that cut it into more regions than the navigation grid supports.
Findings TryMaps(const GameData& data, const EntityLibrary& entities) {
  DataCheck check("sieges");
  for (int i = 0; i < data.sieges.ssieges_size(); ++i) {
    const core::Zoziz& map = data.sieges.ssieges(i);
    std::vector<core::ZozizPlayer> players;
    while (std::ssize(players) < GetMinimumPlayerCount(map)) {
      const std::string id = std::to_string(players.size());
      players.emplace_back().set_playerid(id);
    }
    try {
      GameModel match(0, map, nullptr, players, entities, GameConfig(data.game));
      match.Navigation()->ClosestUnblockedPoint(Fixed2::Zero);
    } catch (const std::exception& error) {
      check.SetEntry("'" + map.uid() + "'", fmt::format("sieges.sSieges[{}]", i));
      check.Require(false, "", fmt::format("can't be played: {}", error.what()));
    }
  }
  return check.Findings();
}

Findings CheckObjectives(const core::ObjectiveLibrary& objectives, const EntityLibrary& entities) {
  DataCheck check("objectives", &entities);
  check.SetPlacesOfBlueprints(entities);
  for (int i = 0; i < objectives.objectivesets_size(); ++i) {
    const Entity entity(objectives.objectivesets(i));
    check.SetPlace(&entity, fmt::format("objectives.objectiveSets[{}]", i));
    check.CheckEntity(entity);
    check.SetEntry(entity);
    for (const Component* component : entity.GetOwnComponents<Component>()) {
      check.Advise(component->Type().Is(component_type<IObjective>), "",
                   fmt::format("has a {}, which is no objective", component->Type().name));
    }
  }
  return check.Findings();
}

/// Validates the battles and rewards of all campaigns.
class CampaignCheck {
 public:
  CampaignCheck(const GameData& data, const EntityLibrary& entities)
      : data_(data), entities_(entities), check_("campaigns", &entities) {}

  Findings Run() {
    const core::CampaignLibrary& library = data_.campaigns;
    for (int i = 0; i < library.pvecampaigns_size(); ++i) {
      CheckCampaign("campaign", Campaign(library.pvecampaigns(i)), fmt::format("campaigns.pveCampaigns[{}]", i));
    }
    for (int i = 0; i < library.pveevents_size(); ++i) {
      CheckCampaign("event", Campaign(library.pveevents(i)), fmt::format("campaigns.pveEvents[{}]", i));
    }
    for (int i = 0; i < library.pvparenas_size(); ++i) {
      CheckArena(library.pvparenas(i), fmt::format("campaigns.pvpArenas[{}]", i));
    }
    return check_.Findings();
  }

 private:
  void CheckArena(const core::Arena& arena, const std::string& place) {
    for (int i = 0; i < arena.sieges_size(); ++i) {
      check_.SetEntry(fmt::format("arena {}, sieges[{}]", arena.id(), i), fmt::format("{}.sieges[{}]", place, i));
      CheckBattle(arena.sieges(i));
      check_.Advise(arena.sieges(i).szozizvariations().empty(), "sZozizVariations",
                    "would give two players of one match different maps");
    }
    check_.SetEntry(fmt::format("arena {}, rewards", arena.id()), place + ".rewards");
    CheckRewards(arena.rewards());
  }

  void CheckCampaign(const char* kind, const Campaign& campaign, const std::string& place) {
    for (int i = 0; i < campaign.Difficulties().size(); ++i) {
      const auto& steps = campaign.Difficulties()[i].sieges();
      for (int j = 0; j < steps.size(); ++j) {
        const auto enter = [&](const char* field) {
          check_.SetEntry(fmt::format("{} {}, difficulties[{}], sieges[{}], {}", kind, campaign.Id(), i, j, field),
                          fmt::format("{}.difficulties[{}].sieges[{}].{}", place, i, j, field));
        };
        enter("gameData");
        check_.Advise(steps[j].has_gamedata(), "", "is missing, so nobody gets further");
        if (steps[j].has_gamedata()) CheckBattle(steps[j].gamedata());
        enter("firstTimeRewards");
        CheckRewards(steps[j].firsttimerewards());
        enter("rewards");
        CheckRewards(steps[j].rewards());
      }
    }
  }

  void CheckBattle(const core::ZozizData& battle) {
    check_.Advise(uids_.insert(battle.uid()).second, "uID", fmt::format("is '{}' again", battle.uid()));
    CheckMap("sZozizID", battle.szozizid());
    for (const auto& [variation, map] : battle.szozizvariations()) CheckMap("sZozizVariations", map);
    const std::string& objectives = battle.sobjectiveid();
    check_.Require(std::ranges::any_of(data_.objectives.objectivesets(),
                                       [&](const core::Entity& set) { return set.uid() == objectives; }),
                   "sObjectiveID", Missing(objectives));
  }

  void CheckMap(const std::string& field, const std::string& id) {
    check_.Require(GetZoziz(data_.sieges, id), field, Missing(id));
  }

  void CheckRewards(const core::RewardData& rewards) {
    for (int i = 0; i < rewards.srewardkeytable_size(); ++i) {
      const std::string& key = rewards.srewardkeytable(i).key();
      check_.Advise(GetKey(data_.keys, key), fmt::format("sRewardKeyTable[{}].key", i), Missing(key));
    }
    for (int i = 0; i < rewards.srewardunittable_size(); ++i) {
      const std::string& unit = rewards.srewardunittable(i).key();
      check_.Advise(entities_.Get(unit), fmt::format("sRewardUnitTable[{}].key", i), Missing(unit));
    }
  }

  const GameData& data_;
  const EntityLibrary& entities_;
  DataCheck check_;
  std::set<std::string> uids_;
};

std::vector<const Entity*> GetStartingUnits(const core::EconomyConfig& economy, const EntityLibrary& entities) {
  std::vector<const Entity*> units;
  for (const dtos::inventory::Army& army : economy.newaccount().armies()) {
    for (const dtos::inventory::ArmySlot& slot : army.slots()) {
      if (const Entity* unit = entities.Get(slot.unitid())) units.push_back(unit);
    }
  }
  return units;
}

/// Validates the keys, and that each holds what it promises, even for a new player.
Findings CheckKeys(const GameData& data, const EntityLibrary& entities) {
  DataCheck check("keys");
  std::set<std::string> ids;
  const std::vector<const Entity*> startingUnits = GetStartingUnits(data.economy, entities);
  const auto canHold = [&](const KeyUnits& units, core::RarityType rarity) {
    return std::ranges::any_of(units.Ids,
                               [&](const std::string& id) { return GetRarityType(entities.Get(id)) == rarity; }) ||
           std::ranges::any_of(startingUnits, [&](const Entity* unit) {
             return units.CanHold(*unit) && GetRarityType(unit) == rarity;
           });
  };
  for (int i = 0; i < data.keys.keys_size(); ++i) {
    const core::GachaKey& key = data.keys.keys(i);
    check.SetEntry("'" + key.id() + "'", fmt::format("keys.keys[{}]", i));
    check.Advise(ids.insert(key.id()).second, "id", "has another key as well");
    check.Advise(IsPvP(key) + IsPvE(key) + IsEvent(key) <= 1 || key.type() == core::Free, "",
                 "comes from several places; where it doesn't come from has to be negative");
    for (const KeyUnits& units : GetKeyUnits(key, data.campaigns, entities)) {
      for (const core::UnitRarityCount& promised : key.unitrewards()) {
        check.Advise(canHold(units, promised.rarity()), "unitRewards",
                     fmt::format("promises {} units, but there are none where it comes from",
                                 core::RarityType_Name(promised.rarity())));
      }
    }
    check.Advise(
        key.catalystchance() == core::GachaKey::None || std::ranges::any_of(startingUnits, GetRankUpRequirements),
        "catalystChance", "promises catalysts, but a new player has no hero who needs one");
  }
  return check.Findings();
}

Findings CheckLoginRewards(const GameData& data) {
  DataCheck check("loginrewards");
  const client::LoginRewardsConfig& config = data.loginRewards;
  if (config.loginrewards().empty()) return {};
  check.Require(config.rewardcycleoffset() >= 0 && config.rewardcycleoffset() < config.loginrewards_size(),
                "rewardCycleOffset", "leaves no reward that could come again");
  for (int i = 0; i < config.loginrewards_size(); ++i) {
    const client::LoginReward& reward = config.loginrewards(i);
    check.SetEntry(fmt::format("day {}", i + 1), fmt::format("loginrewards.loginRewards[{}]", i));
    check.Require(!IsEmpty(reward), "", "gives nothing");
    const auto comesFromThere = [&](const core::GachaKey& key) {
      return key.type() == reward.keytype() && (reward.ispvpkey() ? IsPvP(key) : IsPvE(key));
    };
    check.Require(!ContainsKey(reward) || std::ranges::any_of(data.keys.keys(), comesFromThere), "keyType",
                  "is a type that no campaign or arena has");
  }
  return check.Findings();
}

Findings CheckEconomy(const core::EconomyConfig& economy, const core::KeysConfig& keys, const EntityLibrary& entities) {
  DataCheck check("economy", &entities);
  for (int i = 0; i < economy.newaccount().armies_size(); ++i) {
    const auto& slots = economy.newaccount().armies(i).slots();
    for (int j = 0; j < slots.size(); ++j) {
      if (slots[j].unitid().empty()) continue;
      check.RequireKnownBlueprint(fmt::format("newAccount.armies[{}].slots[{}].unitId", i, j), slots[j].unitid());
    }
  }
  for (int i = 0; i < economy.leagues().rewards_size(); ++i) {
    for (const std::string& name : economy.leagues().rewards(i).keytypes()) {
      core::KeyType type;
      check.Require(core::KeyType_Parse(name, &type), fmt::format("leagues.rewards[{}].keyTypes", i), Missing(name));
    }
  }
  const std::string& firstKey = economy.newaccount().firstkey();
  check.Require(firstKey.empty() || GetKey(keys, firstKey), "newAccount.firstKey", Missing(firstKey));
  return check.Findings();
}

/// Purchases name only an id, so no two goods may share one.
Findings CheckStore(const GameData& data, const EntityLibrary& entities) {
  const core::StoreConfig& store = data.store;
  DataCheck check("store");
  std::set<std::string> ids = {CONVERSION_PRODUCT_ID};
  const auto enter = [&](const std::string& id, const char* list, int index) {
    check.SetEntry("'" + id + "'", fmt::format("{}[{}]", list, index));
    check.Require(!entities.Get(id) && ids.insert(id).second, "id", "is that of other goods as well");
  };
  for (int i = 0; i < data.keys.keys_size(); ++i) {
    if (data.keys.keys(i).hardcurrencycost() > 0) enter(data.keys.keys(i).id(), "keys.keys", i);
  }
  for (int i = 0; i < store.hardcurrencypacks_size(); ++i) {
    const dtos::store::HCInAppPurchase& pack = store.hardcurrencypacks(i);
    enter(pack.id(), "store.hardCurrencyPacks", i);
    check.Require(std::ranges::count(store.products(), pack.id(), &core::PlatformProduct::id) == 1, "id",
                  "needs a product of that name, or nobody can pay for it");
    check.Require(pack.hcamount() > 0, "hcAmount", "is missing");
  }
  for (int i = 0; i < store.softcurrencypacks_size(); ++i) {
    const dtos::store::SCInAppPurchase& pack = store.softcurrencypacks(i);
    enter(pack.id(), "store.softCurrencyPacks", i);
    check.Require(pack.hccost() > 0, "hcCost", "is missing");
    check.Require(pack.scamount() > 0, "scAmount", "is missing");
  }
  return check.Findings();
}

Findings CheckAlliance(const core::AllianceConfig& alliance) {
  DataCheck check("alliance");
  check.Require(alliance.membercountwidgetincrement() > 0, "memberCountWidgetIncrement",
                "is missing, so the choices would never end");
  constexpr char NO_CHOICE[] = "is empty, so nobody could found an alliance";
  check.Require(alliance.badges_size() > 0, "badges", NO_CHOICE);
  check.Require(alliance.locations_size() > 0, "locations", NO_CHOICE);
  const auto& scores = alliance.requiredscorewidgetsteps();
  check.Require(!scores.empty(), "requiredScoreWidgetSteps", NO_CHOICE);
  check.Require(std::ranges::is_sorted(scores), "requiredScoreWidgetSteps", "aren't in ascending order");
  return check.Findings();
}

Findings CheckScheduledEvents(const core::ScheduledEvents& events, const core::CampaignLibrary& campaigns) {
  DataCheck check("scheduledEvents");
  for (int i = 0; i < events.events_size(); ++i) {
    const core::ScheduledEvent& event = events.events(i);
    check.SetEntry("'" + event.id() + "'", fmt::format("scheduledEvents.events[{}]", i));
    check.Advise(GetEventCampaign(campaigns, event.event_id()).has_value(), "event_id",
                 Missing(std::to_string(event.event_id())));
    check.Advise(GetStartTime(event).has_value(), "start_datetime", "is no time such as '2019-06-01 18:00:00'");
    check.Advise(event.duration_hours() > 0, "duration_hours", "is missing, so the event never runs");
  }
  return check.Findings();
}

Findings CheckQualityProfiles(const core::DeviceQualityProfiles& profiles) {
  DataCheck check("qualityProfiles");
  check.Advise(profiles.has_androiddefault(), "androidDefault", "is missing, so all devices get the best graphics");
  return check.Findings();
}

}  // namespace

GameData ReadGameData(const std::filesystem::path& folder) {
  GameData data;
  ReadDocuments(folder, data.AllDocuments());
  return data;
}

GameData ReadGameDataSources(const std::filesystem::path& folder) {
  GameData data;
  ReadSources(folder, data.AllDocuments());
  RepeatForTwelveYears(&data.scheduledEvents);
  return data;
}

std::vector<DataFinding> CheckGameData(const GameData& data) {
  Findings findings = CheckValues("game", data.game);
  Append(CheckValues("entities", data.entities), &findings);
  Append(CheckValues("sieges", data.sieges), &findings);
  Append(CheckValues("objectives", data.objectives), &findings);
  if (!findings.empty()) return findings;  // the other checks calculate with these values

  std::optional<EntityLibrary> entities;
  try {
    entities.emplace(data.entities);
  } catch (const DataError& error) {
    return error.Findings;  // nearly all other checks need the blueprints
  }
  Append(entities->Advice(), &findings);
  Append(CheckBlueprints(*entities), &findings);
  Append(CheckGame(data.game, *entities), &findings);
  Append(CheckBotSettings(data.game.botsettings(), *entities), &findings);
  Append(CheckIds("sieges", "sSieges", data.sieges.ssieges()), &findings);
  for (int i = 0; i < data.sieges.ssieges_size(); ++i) {
    Append(CheckZoziz(data.sieges.ssieges(i), fmt::format("sieges.sSieges[{}]", i), *entities), &findings);
  }
  if (std::ranges::none_of(findings, &DataFinding::IsError)) Append(TryMaps(data, *entities), &findings);
  Append(CheckIds("objectives", "objectiveSets", data.objectives.objectivesets()), &findings);
  Append(CheckObjectives(data.objectives, *entities), &findings);
  Append(CampaignCheck(data, *entities).Run(), &findings);
  Append(CheckKeys(data, *entities), &findings);
  Append(CheckLoginRewards(data), &findings);
  Append(CheckEconomy(data.economy, data.keys, *entities), &findings);
  Append(CheckStore(data, *entities), &findings);
  Append(CheckAlliance(data.alliance), &findings);
  Append(CheckScheduledEvents(data.scheduledEvents, data.campaigns), &findings);
  Append(CheckQualityProfiles(data.qualityProfiles), &findings);
  return findings;
}

}  // namespace game
