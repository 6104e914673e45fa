#include "simulation/entities/entity_set.h"

#include <gmock/gmock.h>

#include "simulation/entities/component_cache.h"
#include "simulation/physics/transform_component.h"
#include "simulation/units/level_component.h"
#include "tests/components.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// Provides entities with one-letter ids, and logs the events of sets.
class EntitySetTest : public testing::Test {
 protected:
  Entity* operator[](char name) {
    auto& entity = entities_[name];
    if (!entity) entity = std::make_unique<Entity>(std::string(1, name));
    return entity.get();
  }

  struct Ear {
    void OnEntityAdded(IReadOnlyEntitySet*, Entity* entity) { test->Note(name + " +" + entity->UID()); }
    void OnEntityRemoved(IReadOnlyEntitySet*, Entity* entity) { test->Note(name + " -" + entity->UID()); }
    void OnComponentAdded(Entity* entity, Component*) { test->Note(name + " +" + entity->UID() + ".component"); }
    void OnComponentRemoved(Entity* entity, Component*) { test->Note(name + " -" + entity->UID() + ".component"); }
    EntitySetTest* test;
    std::string name;
  };
  void Listen(IReadOnlyEntitySet* set, const std::string& name) {
    Ear* ear = ears_.emplace_back(new Ear{this, name}).get();
    set->EntityAdded.Add<&Ear::OnEntityAdded>(ear);
    set->EntityRemoved.Add<&Ear::OnEntityRemoved>(ear);
    set->ComponentAdded.Add<&Ear::OnComponentAdded>(ear);
    set->ComponentRemoved.Add<&Ear::OnComponentRemoved>(ear);
  }
  void Note(const std::string& event) { heard_.push_back(event); }
  std::vector<std::string> Heard() { return std::exchange(heard_, {}); }

  static std::string Names(const IReadOnlyEntitySet& set) {
    std::string names;
    for (const Entity* entity : set) names += entity->UID();
    return names;
  }

 private:
  std::map<char, std::unique_ptr<Entity>> entities_;
  std::vector<std::unique_ptr<Ear>> ears_;
  std::vector<std::string> heard_;
};

TEST_F(EntitySetTest, NewMembersTakeTheLastVacatedPlace) {
  EntitySet set(false);
  const auto change = [&](std::string_view leaving, std::string_view joining) {
    for (char name : leaving) set.Unregister((*this)[name]);
    for (char name : joining) set.Register((*this)[name]);
    return Names(set);
  };
  EXPECT_EQ(change("", "ABC"), "ABC");
  EXPECT_EQ(change("B", "D"), "ADC");
  EXPECT_EQ(change("CA", "EF"), "EDF");
  EXPECT_EQ(change("EDF", "GH"), "HG") << "a set that was emptied one by one remembers the places";
  set.Dispose();
  EXPECT_EQ(change("", "AB"), "AB");
}

TEST_F(EntitySetTest, KnowsItsMembersById) {
  EntitySet set(false);
  Listen(&set, "set");
  Entity other("A"), nameless("");
  set.Register((*this)['A']);
  set.Register(&other);
  set.Register(&nameless);
  EXPECT_EQ(set.Get("A"), (*this)['A']);
  EXPECT_TRUE(set.Contains(&other));
  EXPECT_TRUE(set.Contains(&nameless));
  EXPECT_EQ(set.Get(""), nullptr);
  set.Unregister(&other);
  EXPECT_EQ(set.Get("A"), nullptr);
  (*this)['A']->AddComponent<LevelComponent>();
  EXPECT_THAT(Heard(), ElementsAre("set +A", "set +", "set -A"));
}

TEST_F(EntitySetTest, TellsOfADestroyedMemberFromTheFirstSetToTheLast) {
  EntitySet first(true), second(false);
  CompoundEntitySet both;
  Listen(&first, "first");
  Listen(&second, "second");
  EXPECT_TRUE(both.AddSubset(&second));
  Listen(&both, "both");
  first.Register((*this)['A']);
  second.Register((*this)['A']);
  (*this)['A']->AddComponent<LevelComponent>();
  EXPECT_THAT(Heard(), ElementsAre("first +A", "second +A", "both +A", "first +A.component", "second +A.component",
                                   "both +A.component"));
  (*this)['A']->Dispose();
  EXPECT_THAT(Heard(), ElementsAre("first -A", "second -A", "both -A"));

  first.Register((*this)['B']);
  second.Register((*this)['B']);
  Heard();
  first.Dispose();
  EXPECT_THAT(Heard(), ElementsAre("second -B", "both -B")) << "a set says nothing of its own end";
}

/// Removes an entity from a set when the entity gains a component.
struct Remover {
  void OnComponentAdded(Entity* entity, Component*) { set->Unregister(entity); }
  EntitySet* set;
};

TEST_F(EntitySetTest, HearsTheEventDuringWhichItLostTheMember) {
  EntitySet first(false), second(false);
  Remover remover{&second};
  first.ComponentAdded.Add<&Remover::OnComponentAdded>(&remover);
  Listen(&second, "second");
  first.Register((*this)['A']);
  second.Register((*this)['A']);
  (*this)['A']->AddComponent<LevelComponent>();
  (*this)['A']->AddComponent<LevelComponent>();
  EXPECT_THAT(Heard(), ElementsAre("second +A", "second -A", "second +A.component"));
}

TEST_F(EntitySetTest, UnitesSets) {
  EntitySet first(false), second(false);
  for (char name : {'A', 'B'}) first.Register((*this)[name]);
  for (char name : {'B', 'C'}) second.Register((*this)[name]);
  CompoundEntitySet both;
  Listen(&both, "both");
  EXPECT_TRUE(both.AddSubset(&first));
  EXPECT_FALSE(both.AddSubset(&first));
  EXPECT_TRUE(both.AddSubset(&second));
  EXPECT_THAT(Heard(), ElementsAre("both +A", "both +B", "both +C"));
  EXPECT_TRUE(both.RemoveSubset(&first));
  EXPECT_FALSE(both.RemoveSubset(&first));
  EXPECT_THAT(Heard(), ElementsAre("both -A"));
  EXPECT_TRUE(both.AddSubset(&first));
  first.Unregister((*this)['B']);
  EXPECT_EQ(Names(both), "AC") << "who leaves one of two sets leaves the union";
}

TEST_F(EntitySetTest, RefusesChangesWhileSomebodyGoesThroughIt) {
  EntitySet set(false);
  for (char name : {'A', 'B'}) set.Register((*this)[name]);
  EXPECT_THROW(for (Entity* entity : set) set.Unregister(entity), std::logic_error);
  for (Entity* entity : set.Members()) set.Unregister(entity);
  EXPECT_EQ(set.Size(), 0u);
}

TEST_F(EntitySetTest, CachesFollowTheComponents) {
  const auto levels = [](const ComponentCache<LevelComponent>& cache) {
    std::vector<int32_t> all;
    for (const LevelComponent* component : cache) all.push_back(component->Level());
    return all;
  };
  const auto add = [&](char name, int32_t level) {
    return (*this)[name]->AddComponent<LevelComponent>([&](LevelComponent* added) { added->SetLevel(level); });
  };
  struct Counter {
    void OnRemoved(LevelComponent*) { ++removed; }
    int removed = 0;
  } counter;

  EntitySet set(false);
  LevelComponent* first = add('A', 5);
  add('B', 9);
  for (char name : {'A', 'B'}) set.Register((*this)[name]);
  ComponentCache<LevelComponent> all(&set);
  ComponentCache<LevelComponent> high(&set, [](const LevelComponent* component) { return component->Level() > 6; });
  high.ComponentRemoved.Add<&Counter::OnRemoved>(&counter);
  add('C', 7);
  set.Register((*this)['C']);
  add('A', 8);
  (*this)['A']->AddComponent<TransformComponent>();
  EXPECT_THAT(levels(all), ElementsAre(5, 9, 7, 8));
  EXPECT_THAT(levels(high), ElementsAre(9, 7, 8));

  (*this)['A']->DestroyComponent(first);
  EXPECT_EQ(counter.removed, 1) << "also of what the filter had refused";
  set.Unregister((*this)['B']);
  EXPECT_THAT(levels(all), ElementsAre(7, 8));
  all.Dispose();
  add('A', 1);
  EXPECT_THAT(levels(all), IsEmpty());
}

}  // namespace
}  // namespace game
