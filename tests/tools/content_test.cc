#include <gmock/gmock.h>

#include <set>

#include "master_data/battle.h"
#include "master_data/yaml_reader.h"
#include "simulation/abilities/ability_units.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/type_cache.h"
#include "simulation/navigation/navigation_agent_component.h"
#include "tests/project_folders.h"
#include "tests/simulation/match/duel.h"
#include "tools/battle_planner.h"

namespace game {
namespace {

const std::filesystem::path CONTENT = SourceFolder() / "content";

core::BattlePlans ReadPlans() {
  core::BattlePlans plans;
  ReadYaml(CONTENT / "battle_plans.yaml", &plans);
  return plans;
}

/// Collects the classes of all components that appear in a match.
class Census {
 public:
  Census(GameModel* match, std::set<std::string_view>* classes) : classes_(classes) {
    match->Scene()->EntityAdded.Add<&Census::OnEntityAdded>(this);
    match->Scene()->ComponentAdded.Add<&Census::OnComponentAdded>(this);
    for (Entity* entity : *match->Scene()) OnEntityAdded(nullptr, entity);
  }

 private:
  void OnEntityAdded(IReadOnlyEntitySet*, Entity* entity) {
    for (const Component* component : entity->GetComponents<Component>()) classes_->insert(component->Type().name);
  }
  void OnComponentAdded(Entity*, Component* component) { classes_->insert(component->Type().name); }

  std::set<std::string_view>* classes_;
};

std::vector<std::string> GetAllComponentClasses() {
  std::vector<std::string> classes;
  for (const auto& schema : std::filesystem::directory_iterator(CONTENT / "../schemas")) {
    const auto* topic = google::protobuf::DescriptorPool::generated_pool()->FindFileByName(
        "schemas/" + schema.path().filename().string());
    if (!topic) continue;  // a folder, or an editor's backup
    for (int i = 0; i < topic->message_type_count(); ++i) {
      const std::string name = "Game.Core." + topic->message_type(i)->name();
      const ComponentType* type = TypeCache::Get(name);
      if (type && type->create) classes.push_back(name);
    }
  }
  return classes;
}

TEST(ContentTest, ItsBattlesPutEveryComponentToWork) {
  const BattleData data(ReadGameDataSources(CONTENT));
  std::set<std::string_view> seen = {
      "Game.Core.InstanceComponent",  // spawned entities are flattened copies, which don't need it
      "Game.Core.CatalystComponent",  // catalysts are only used between battles
  };
  const core::BattlePlans plans = ReadPlans();
  for (const core::BattlePlan& plan : plans.plans()) {
    RecordedMatch battle(data, BeginRecord(plan, 1));
    const Census census(battle.Match(), &seen);
    BattlePlanner planner(plan, battle.Match());
    battle.Play([&] { return planner.NextInput(); });
  }
  std::vector<std::string> missing;
  for (const std::string& name : GetAllComponentClasses()) {
    if (!seen.contains(name)) missing.push_back(name);
  }
  EXPECT_THAT(missing, testing::IsEmpty()) << "No battle in content/battle_plans.yaml uses them. Let somebody there "
                                              "deploy a unit that has them, or gives them to others.";
}

TEST(ContentTest, DeployedUnitsHaveTheLevelOfTheArmy) {
  const BattleData data(ReadGameDataSources(CONTENT));
  const core::BattlePlans plans = ReadPlans();
  const auto match = data.Build(BeginRecord(plans.plans(0), 1));
  PlayerFaction* player = match->GetPlayerFaction(0);
  for (const core::PlayableUnit& unit : player->PlayerData.army().units()) {
    while (!player->CanDeploy(unit.id(), match->CurrentTime())) match->SimulateFrame();
    player->Deploy(unit.id(), {0, 0, -30});
    std::set<int32_t> levels;
    for (const Entity* entity : *player) {
      const bool isDeployed = GetOriginalEntityUID(entity) == unit.id() && GetPosition(entity).Z < -25;
      if (isDeployed) levels.insert(GetRuntimeLevel(entity));
    }
    EXPECT_THAT(levels, testing::ElementsAre(unit.level())) << unit.id();
  }
}

// Walls push units away by their crowd radius, so a wide and slow unit might never get into a gap.
TEST(ContentTest, EveryAttackerFitsThroughADoorway) {
  const GameData data = ReadGameDataSources(CONTENT);
  const EntityLibrary blueprints(data.entities);
  const core::Zoziz map;
  for (const Entity* blueprint : blueprints) {
    if (!IsFlockMember(blueprint) || GetDeployAmount(blueprint) == 0) continue;
    if (!blueprint->HasComponent<NavigationAgentComponent>() || blueprint->HasComponent<SupportUnitComponent>())
      continue;
    GameModel match(1, map, nullptr, {Duel::Player("a", {}), Duel::Player("b", {})}, blueprints, GameConfig(data.game));
    const auto spawn = [&](const std::string& id, int32_t side, const Fixed3& position) {
      return match.Scene()->Spawn(id, [&](Entity* entity) {
        SetPosition(entity, position);
        SetFaction(entity, match.GetPlayerFaction(side));
      });
    };
    for (int32_t x = 4; x < 46; x += 4) {  // the gap is as wide as a door
      spawn("rock", 1, {x, 0, 0});
      spawn("rock", 1, {-x, 0, 0});
    }
    spawn("gate", 1, {10, 0, 35});
    const Entity* unit = spawn(blueprint->UID(), 0, {10, 0, -6});
    Play(&match, 20);
    EXPECT_GT(GetPosition(unit).Z, 5) << blueprint->UID();
  }
}

}  // namespace
}  // namespace game
