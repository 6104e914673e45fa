/*
 * Drives an EntitySetFilter and an EntitySubset over the same kind of EntitySet to show how
 * differently they follow it. The filter evaluates its predicate whenever it is queried, so an
 * entity can start or stop passing without a join or leave event. The subset stores its members:
 * it drops one that stops meeting the condition, but takes in an entity that is already in the set
 * only on Revalidate. A Listener writes the events of either view to a log, and Take empties that
 * log, so an expectation covers just the steps since the previous one.
 */
#include "simulation/entities/entity_subset.h"

#include <gmock/gmock.h>

#include "simulation/physics/transform_component.h"
#include "simulation/units/level_component.h"
#include "tests/components.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

bool HasLevel(const Entity* entity) { return entity->HasComponent<LevelComponent>(); }

/// Logs the events of a set.
struct Listener {
  explicit Listener(IReadOnlyEntitySet* set) {
    set->EntityAdded.Add<&Listener::OnEntityAdded>(this);
    set->EntityRemoved.Add<&Listener::OnEntityRemoved>(this);
    set->ComponentAdded.Add<&Listener::OnComponentAdded>(this);
    set->ComponentRemoved.Add<&Listener::OnComponentRemoved>(this);
  }
  void OnEntityAdded(IReadOnlyEntitySet*, Entity* entity) { trace.push_back(entity->UID() + " joined"); }
  void OnEntityRemoved(IReadOnlyEntitySet*, Entity* entity) { trace.push_back(entity->UID() + " left"); }
  void OnComponentAdded(Entity* entity, Component*) { trace.push_back(entity->UID() + " gained"); }
  void OnComponentRemoved(Entity* entity, Component*) { trace.push_back(entity->UID() + " lost"); }

  std::vector<std::string> Take() { return std::exchange(trace, {}); }
  std::vector<std::string> trace;
};

class EntitySubsetTest : public testing::Test {
 protected:
  // The set holds a with a level and b without one, so both views start with a alone. c stays
  // outside until a test registers it.
  EntitySubsetTest() {
    a.AddComponent<LevelComponent>();
    set.Register(&a);
    set.Register(&b);
  }

  Entity a{"a"}, b{"b"}, c{"c"};
  EntitySet set{false};
};

TEST_F(EntitySubsetTest, FilterAsksAnewAtEveryLook) {
  EntitySetFilter filter(&set, HasLevel);
  Listener listener(&filter);
  EXPECT_THAT(filter.Members(), ElementsAre(&a));
  // Get is not filtered: it finds b by id although Contains denies it.
  EXPECT_EQ(filter.Get("b"), &b);
  EXPECT_FALSE(filter.Contains(&b));

  Component* level = b.AddComponent<LevelComponent>();
  EXPECT_THAT(listener.Take(), ElementsAre("b gained"));
  EXPECT_EQ(filter.Size(), 2U);
  EXPECT_TRUE(filter.Contains(&b));
  // Once the level is gone b fails the predicate, so the filter passes on neither the loss nor a
  // departure.
  b.DestroyComponent(level);
  EXPECT_THAT(listener.Take(), IsEmpty());

  // c has no level, so its registration stays silent.
  set.Register(&c);
  set.Unregister(&a);
  EXPECT_THAT(listener.Take(), ElementsAre("a left"));
  set.Register(&a);
  EXPECT_THAT(listener.Take(), ElementsAre("a joined"));
  filter.Dispose();
  set.Unregister(&a);
  EXPECT_THAT(listener.Take(), IsEmpty());
}

TEST_F(EntitySubsetTest, SubsetDropsMembersThatStopToMeetItsCondition) {
  EntitySubset subset(&set, HasLevel);
  Listener listener(&subset);
  a.AddComponent<TransformComponent>();
  EXPECT_THAT(listener.Take(), ElementsAre("a gained"));
  // The loss costs a its membership, so it is reported as leaving and not as having lost a
  // component.
  a.DestroyComponent(a.TryGetComponent<LevelComponent>());
  EXPECT_THAT(listener.Take(), ElementsAre("a left"));

  b.AddComponent<LevelComponent>();
  EXPECT_THAT(subset.Members(), IsEmpty());
  subset.Revalidate();
  EXPECT_THAT(listener.Take(), ElementsAre("b joined"));
  EXPECT_THAT(subset.Members(), ElementsAre(&b));

  // c has its level before it is registered and is therefore admitted at once, without Revalidate.
  c.AddComponent<LevelComponent>();
  set.Register(&c);
  b.Dispose();
  EXPECT_THAT(listener.Take(), ElementsAre("c joined", "b left"));
  // c is still a member here. Disposal empties the subset without announcing that c left.
  subset.Dispose();
  set.Unregister(&c);
  EXPECT_THAT(listener.Take(), IsEmpty());
  EXPECT_THAT(subset.Members(), IsEmpty());
}

}  // namespace
}  // namespace game
