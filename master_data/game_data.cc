#include "master_data/game_data.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <set>

#include "master_data/campaigns.h"
#include "master_data/reward_keys.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/navigation/jump_component.h"
#include "simulation/sieges/objective.h"
#include "simulation/sieges/zoziz.h"

namespace game {
namespace {

using Findings = std::vector<DataFinding>;

void Append(const Findings& more, Findings* findings) { findings->insert(findings->end(), more.begin(), more.end()); }

std::string Missing(const std::string& id) { return fmt::format("names '{}', which isn't there", id); }

/// Of several entries with one uID, the first counts.
template <class Entries>
Findings CheckIds(const std::string& document, const Entries& entries) {
  DataCheck check(document);
  std::set<std::string> ids;
  for (const auto& entry : entries) {
    check.SetEntry("'" + entry.uid() + "'");
    check.Advise(ids.insert(entry.uid()).second, "", "has the id of another one, which counts instead");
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
  const core::BotSettings& bots = game.botsettings();
  check.Require(bots.elotiers_size() > 0, "botSettings.eloTiers", "is empty, so nobody can fill an empty place");
  check.Require(bots.difficultytiers_size() > 0, "botSettings.difficultyTiers",
                "is empty, so nobody can fill an empty place");
  std::set<core::RarityType> rarities;
  for (const auto& settings : bots.raritysettings()) rarities.insert(settings.rarity());
  std::set<std::string> units;
  for (const core::BotEloTier& tier : bots.elotiers()) units.insert(tier.sunitpool().begin(), tier.sunitpool().end());
  for (const std::string& unit : units) {
    const Entity* blueprint = check.RequireBlueprint("botSettings.eloTiers.sUnitPool", unit);
    if (!blueprint) continue;
    DataCheck spawned("game", &entities);
    spawned.CheckSpawned(*blueprint);
    check.Require(!spawned.HasErrors(), "botSettings.eloTiers.sUnitPool",
                  fmt::format("names '{}', which is only there to build others on", unit));
    check.Require(rarities.contains(GetRarityType(blueprint)), "botSettings.raritySettings",
                  fmt::format("has none for the rarity of '{}'", unit));
  }
  return check.Findings();
}

Findings CheckObjectives(const core::ObjectiveLibrary& objectives, const EntityLibrary& entities) {
  DataCheck check("objectives", &entities);
  for (const core::Entity& set : objectives.objectivesets()) {
    const Entity entity(set);
    check.CheckEntity(entity);
    check.SetEntry("'" + set.uid() + "'");
    for (const Component* component : entity.GetOwnComponents<Component>()) {
      check.Advise(component->Type().Is(component_type<IObjective>), "",
                   fmt::format("has a {}, which is no objective", component->Type().name));
    }
  }
  return check.Findings();
}

/// Looks at the battles and rewards of all campaigns.
class CampaignCheck {
 public:
  CampaignCheck(const GameData& data, const EntityLibrary& entities)
      : data_(data), entities_(entities), check_("campaigns", &entities) {}

  Findings Run() {
    for (const auto& campaign : data_.campaigns.pvecampaigns()) CheckCampaign("campaign", Campaign(campaign));
    for (const auto& event : data_.campaigns.pveevents()) CheckCampaign("event", Campaign(event));
    for (const core::Arena& arena : data_.campaigns.pvparenas()) {
      for (int i = 0; i < arena.sieges_size(); ++i) {
        check_.SetEntry(fmt::format("arena {}, sieges[{}]", arena.id(), i));
        CheckBattle(arena.sieges(i));
        check_.Advise(arena.sieges(i).szozizvariations().empty(), "sZozizVariations",
                      "would give two players of one match different maps");
      }
      check_.SetEntry(fmt::format("arena {}, rewards", arena.id()));
      CheckRewards(arena.rewards());
    }
    return check_.Findings();
  }

 private:
  void CheckCampaign(const char* kind, const Campaign& campaign) {
    for (int i = 0; i < campaign.Difficulties().size(); ++i) {
      const auto& steps = campaign.Difficulties()[i].sieges();
      for (int j = 0; j < steps.size(); ++j) {
        const std::string entry = fmt::format("{} {}, difficulties[{}], sieges[{}]", kind, campaign.Id(), i, j);
        check_.SetEntry(entry + ", gameData");
        check_.Advise(steps[j].has_gamedata(), "", "is missing, so nobody gets further");
        if (steps[j].has_gamedata()) CheckBattle(steps[j].gamedata());
        check_.SetEntry(entry + ", firstTimeRewards");
        CheckRewards(steps[j].firsttimerewards());
        check_.SetEntry(entry + ", rewards");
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
    for (const std::string& key : GetKeyIds(rewards)) {
      check_.Advise(GetKey(data_.keys, key), "sRewardKeyTable", Missing(key));
    }
    for (const std::string& unit : GetUnitIds(rewards)) {
      check_.Advise(entities_.Get(unit), "sRewardUnitTable", Missing(unit));
    }
  }

  const GameData& data_;
  const EntityLibrary& entities_;
  DataCheck check_;
  std::set<std::string> uids_;
};

Findings CheckKeys(const core::KeysConfig& keys) {
  DataCheck check("keys");
  std::set<std::string> ids;
  for (const core::GachaKey& key : keys.keys()) {
    check.SetEntry("'" + key.id() + "'");
    check.Advise(ids.insert(key.id()).second, "id", "has another key as well");
    check.Advise(IsPvP(key) + IsPvE(key) + IsEvent(key) <= 1, "",
                 "comes from several places; where it doesn't come from has to be negative");
  }
  return check.Findings();
}

Findings CheckAlliance(const core::AllianceConfig& alliance) {
  DataCheck check("alliance");
  check.Require(alliance.membercountwidgetincrement() > 0, "memberCountWidgetIncrement",
                "is missing, so the choices would never end");
  check.Advise(alliance.badges_size() > 0, "badges", "is empty");
  return check.Findings();
}

Findings CheckScheduledEvents(const core::ScheduledEvents& events, const core::CampaignLibrary& campaigns) {
  DataCheck check("scheduledEvents");
  for (const core::ScheduledEvent& event : events.events()) {
    check.SetEntry("'" + event.id() + "'");
    check.Advise(GetEventCampaign(campaigns, event.event_id()).has_value(), "event_id",
                 Missing(std::to_string(event.event_id())));
    check.Advise(GetStartTime(event).has_value(), "start_datetime", "is no time such as '2019-06-01 18:00:00'");
  }
  return check.Findings();
}

Findings CheckQualityProfiles(const core::DeviceQualityProfiles& profiles) {
  DataCheck check("qualityProfiles");
  check.Advise(profiles.has_androiddefault(), "androidDefault", "is missing, so all devices get the best graphics");
  return check.Findings();
}

}  // namespace

std::vector<DataFinding> CheckGameData(const GameData& data) {
  Findings findings;
  std::optional<EntityLibrary> entities;
  try {
    entities.emplace(data.entities);
  } catch (const DataError& error) {
    return error.Findings;  // nearly everything else refers to them
  }
  Append(entities->Advice(), &findings);
  Append(CheckGame(data.game, *entities), &findings);
  Append(CheckIds("sieges", data.sieges.ssieges()), &findings);
  for (const core::Zoziz& zoziz : data.sieges.ssieges()) Append(CheckZoziz(zoziz, *entities), &findings);
  Append(CheckIds("objectives", data.objectives.objectivesets()), &findings);
  Append(CheckObjectives(data.objectives, *entities), &findings);
  Append(CampaignCheck(data, *entities).Run(), &findings);
  Append(CheckKeys(data.keys), &findings);
  Append(CheckAlliance(data.alliance), &findings);
  Append(CheckScheduledEvents(data.scheduledEvents, data.campaigns), &findings);
  Append(CheckQualityProfiles(data.qualityProfiles), &findings);
  return findings;
}

}  // namespace game
