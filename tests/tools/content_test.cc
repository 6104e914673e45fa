#include <gmock/gmock.h>

#include <set>

#include "simulation/entities/type_cache.h"
#include "tests/tools/battles.h"

namespace game {
namespace {

/// Notes the classes of all components that a match ever has.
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
    if (!topic) continue;  // such as a copy that an editor keeps
    for (int i = 0; i < topic->message_type_count(); ++i) {
      const std::string name = "Game.Core." + topic->message_type(i)->name();
      const ComponentType* type = TypeCache::Get(name);
      if (type && type->create) classes.push_back(name);
    }
  }
  return classes;
}

TEST(ContentTest, NothingIsWrongWithIt) {
  std::vector<std::string> findings;
  for (const DataFinding& finding : CheckGameData(ReadSources(CONTENT))) findings.push_back(finding.Text);
  EXPECT_THAT(findings, testing::IsEmpty());
}

TEST(ContentTest, ItsBattlesPutEveryComponentToWork) {
  const BattleData data(ReadSources(CONTENT));
  std::set<std::string_view> seen = {
      "Game.Core.InstanceComponent",  // a copy in a match has all that its blueprint has
      "Game.Core.CatalystComponent",  // is spent between battles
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
  EXPECT_THAT(missing, testing::IsEmpty());
}

}  // namespace
}  // namespace game
