#include "simulation/sieges/objectives.h"

#include "simulation/match/faction.h"
#include "simulation/sieges/objective_library.h"
#include "tests/components.h"

namespace game {
namespace {

using testing::SizeIs;
using testing::ThrowsMessage;

template <class Message>
Message Objective(bool instantWin, bool instantLose) {
  Message stored;
  stored.set_instantwin(instantWin);
  stored.set_instantlose(instantLose);
  return stored;
}

/// A player in a match, with objectives of its own.
struct Player {
  explicit Player(const Entity& objectiveSet) : faction(0, false) {
    faction.AddObjectives(&library, &scene, objectiveSet);
  }

  template <class T>
  T* Find() {
    return (*scene.begin())->TryGetComponent<T>();
  }

  EntitySet library{false};
  EntitySet scene{false};
  Faction faction;
};

TEST(Objectives, DecideTheMatchForTheirFaction) {
  struct Case {
    bool instantWin, instantLose, won, lost;
  };
  for (const Case& each : {Case{false, false, false, false}, Case{true, false, true, false},
                           Case{false, true, false, true}, Case{true, true, true, false}}) {
    Entity set(StoredEntity("duel", Objective<core::ObjectiveTime>(each.instantWin, each.instantLose)));
    Player player(set), opponent(set);
    auto* objective = player.Find<ObjectiveTime>();
    objective->Completed.Raise(objective);
    EXPECT_EQ(player.faction.Won(), each.won);
    EXPECT_EQ(player.faction.Lost(), each.lost);
    EXPECT_FALSE(opponent.faction.Won() || opponent.faction.Lost());
  }
}

TEST(Objectives, AreKeptInTheResultAsTheyWere) {
  Entity set(StoredEntity("duel", Objective<core::ObjectiveTime>(false, true),
                          Objective<core::ObjectiveDestroyGates>(true, false)));
  Player player(set);
  player.Find<ObjectiveTime>()->MutableStored()->set_iscompleted(true);
  const auto result = player.faction.GetObjectives();
  ASSERT_THAT(result->sobjectives(), SizeIs(2));
  core::ObjectiveTime time;
  ASSERT_TRUE(result->sobjectives(0).UnpackTo(&time));
  EXPECT_TRUE(time.iscompleted());
  EXPECT_TRUE(result->sobjectives(1).Is<core::ObjectiveDestroyGates>());
  EXPECT_FALSE(set.TryGetComponent<ObjectiveTime>()->IsCompleted());

  EXPECT_EQ(Faction(-1, false).GetObjectives(), std::nullopt);
}

TEST(Objectives, MeasureProgressAlsoWithoutATarget) {
  ObjectiveTime time;
  *time.MutableStored()->mutable_stime() = ToStored(90);
  EXPECT_EQ(time.PercentageCompleted(), 0);
  *time.MutableStored()->mutable_stargettime() = ToStored(180);
  EXPECT_EQ(time.PercentageCompleted(), Fixed::Half);

  ObjectiveInactivity inactivity;
  *inactivity.MutableStored()->mutable_sinactivitytime() = ToStored(5);
  EXPECT_EQ(inactivity.PercentageCompleted(), 1);
  *inactivity.MutableStored()->mutable_sthresholdtime() = ToStored(10);
  EXPECT_EQ(inactivity.PercentageCompleted(), Fixed::Half);
}

TEST(ObjectiveLibrary, FindsTheFirstSetWithAnId) {
  core::ObjectiveLibrary stored;
  *stored.add_objectivesets() = StoredEntity("duel", core::ObjectiveTime());
  *stored.add_objectivesets() = StoredEntity("duel");
  const ObjectiveLibrary library(stored);
  EXPECT_TRUE(library.GetObjectiveSet("duel").HasComponent<IObjective>());
  EXPECT_THAT([&] { library.GetObjectiveSet("Duel"); },
              ThrowsMessage<std::runtime_error>("[ObjectiveLibrary] No objective-set found with id: Duel"));
}

}  // namespace
}  // namespace game
