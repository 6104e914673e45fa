/*
 * Follows objectives from a single event to a decided match. Player gives a faction its own copy
 * of an objective set without a match, while Contest plays a real match with one objective and
 * Listener counts the events that it raises. Changes to a Contest's map come before Start, which
 * builds the match. Frames last an eighth of a second, and the expected frame numbers follow from
 * that.
 */
#include "simulation/sieges/objectives.h"

#include <gmock/gmock.h>

#include "simulation/match/faction.h"
#include "simulation/sieges/objective_library.h"
#include "tests/simulation/match/duel.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::SizeIs;
using testing::ThrowsMessage;

template <class Message>
Message Objective(bool instantWin, bool instantLose) {
  Message stored;
  stored.set_instantwin(instantWin);
  stored.set_instantlose(instantLose);
  return stored;
}

/// A faction with its own copy of the objectives.
struct Player {
  explicit Player(const Entity& objectiveSet) : faction(0, false) {
    faction.AddObjectives(&library, &scene, objectiveSet);
  }

  template <class T>
  T* Find() {
    // Looks at the first entity of the scene alone, which is enough because a set is one entity
    // that holds its objectives as components.
    return (*scene.begin())->TryGetComponent<T>();
  }

  // Declared before the faction, the two sets are built before it and destroyed after it.
  EntitySet library{false};
  EntitySet scene{false};
  Faction faction;
};

TEST(Objectives, DecideTheMatchForTheirFaction) {
  struct Case {
    bool instantWin, instantLose, won, lost;
  };
  // With both flags set the win counts, and with neither a completed objective decides nothing.
  for (const Case& each : {Case{false, false, false, false}, Case{true, false, true, false},
                           Case{false, true, false, true}, Case{true, true, true, false}}) {
    Entity set(StoredEntity("duel", Objective<core::ObjectiveTime>(each.instantWin, each.instantLose)));
    Player player(set), opponent(set);
    auto* objective = player.Find<ObjectiveTime>();
    objective->Completed.Raise(objective);
    EXPECT_EQ(player.faction.Won(), each.won);
    EXPECT_EQ(player.faction.Lost(), each.lost);
    // The opponent was built from the same set, so this fails if the factions share an objective
    // instead of getting copies.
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
  // Completing the faction's copy must leave the set untouched, since other factions are filled
  // from it.
  EXPECT_FALSE(set.TryGetComponent<ObjectiveTime>()->IsCompleted());

  // A faction that was given no objectives reports nothing at all, not an empty list.
  EXPECT_EQ(Faction(-1, false).GetObjectives(), std::nullopt);
}

TEST(Objectives, MeasureProgressAlsoWithoutATarget) {
  ObjectiveTime time;
  *time.MutableStored()->mutable_stime() = ToStored(90);
  // Without a target the two kinds differ: the time objective stands at 0, the inactivity
  // objective further down at 1.
  EXPECT_EQ(time.PercentageCompleted(), 0);
  *time.MutableStored()->mutable_stargettime() = ToStored(180);
  EXPECT_EQ(time.PercentageCompleted(), Fixed::Half);

  ObjectiveInactivity inactivity;
  *inactivity.MutableStored()->mutable_sinactivitytime() = ToStored(5);
  EXPECT_EQ(inactivity.PercentageCompleted(), 1);
  *inactivity.MutableStored()->mutable_sthresholdtime() = ToStored(10);
  EXPECT_EQ(inactivity.PercentageCompleted(), Fixed::Half);
}

/// A duel with a single objective and no turrets.
struct Contest : Duel {
  template <class Objective>
  explicit Contest(const Objective& objective) {
    Objectives = StoredEntity("contest", objective);
    for (core::Entity& entity : *Map.mutable_entitydata()) {
      // The turrets stay on the map as entities, but without components they can't fight or be
      // hit.
      if (entity.uid().starts_with("turret")) entity.clear_scomponents();
    }
    for (core::ZozizPlayer& player : Players) player = Player(player.playerid(), {"swordsman"});
  }
  void Start() { match = Build(); }

  /// The player's own copy of the objective.
  template <class T>
  T* Find(int32_t player) {
    for (Entity* member : *match->GetPlayerFaction(player)) {
      if (T* objective = member->TryGetComponent<T>()) return objective;
    }
    return nullptr;
  }
  Entity* Spawn(const char* unit, int32_t side) {
    return match->Scene()->Spawn(unit, [&](Entity* entity) { SetFaction(entity, match->GetPlayerFaction(side)); });
  }
  // Sets the health to the given value on both sides, for each entity that goes by this name. Such
  // an entity must have a HealthComponent, as the pointer isn't checked.
  void Damage(const char* blueprint, Fixed health) {
    for (Entity* entity : match->ActiveEntities()->Members()) {
      if (GetOriginalEntityUID(entity) == blueprint) entity->TryGetComponent<HealthComponent>()->SetHealth(health);
    }
  }
  // Plays on until the given time of the match and returns the deciding frame and the winner,
  // where -1 is a draw. The list is empty while nothing is decided.
  std::vector<int32_t> ResultAt(Fixed time) {
    Play(match.get(), time);
    if (!match->GameResult()) return {};
    return {match->GameResult()->frame(), match->GameResult()->winningfaction()};
  }

  std::unique_ptr<GameModel> match;
};

/// Counts an objective's events.
struct Listener {
  template <class Objective>
  explicit Listener(Objective* objective) {
    // The objective keeps this object's address, so a listener has to stay where it is while the
    // match runs. The word template is required because the type of Completed depends on the
    // parameter.
    objective->Completed.template Add<&Listener::OnCompleted>(this);
    objective->Changed.template Add<&Listener::OnChanged>(this);
  }
  void OnCompleted(IObjective*) { ++completed; }
  void OnChanged(Component*) { ++changed; }
  int completed = 0;
  int changed = 0;
};

TEST(ObjectiveDestroyGates, WinsWhenAllGatesOfTheOpponentAreGone) {
  Contest contest(Objective<core::ObjectiveDestroyGates>(true, false));
  *contest.Map.add_entitydata() = OnSide("side gate", "gate", 1, {9, 0, 9});
  contest.Start();
  auto* objective = contest.Find<ObjectiveDestroyGates>(0);
  const Listener listener(objective);
  // For gates this is the health that they have left, added up, and not a fraction. It falls from
  // 6000 to 3100 when one of two gates with 3000 drops to 100.
  EXPECT_EQ(objective->PercentageCompleted(), 6000);
  contest.Damage("side gate", 100);
  contest.match->SimulateFrame();
  EXPECT_EQ(objective->PercentageCompleted(), 3100);
  contest.Damage("gate1", 0);
  contest.match->SimulateFrame();
  EXPECT_TRUE(objective->Stored().gatestatus(0).destroyed());
  EXPECT_FALSE(objective->Stored().gatestatus(1).destroyed());
  contest.Spawn("gate", 1);  // spawned too late to count
  contest.Damage("side gate", 0);
  // Frames 0 and 1 ran above, so the last gate falls in frame 2.
  EXPECT_THAT(contest.ResultAt(3), ElementsAre(2, 0));
  EXPECT_EQ(listener.changed, 3);
  EXPECT_EQ(listener.completed, 1);
}

TEST(ObjectiveTime, IsOverForBothAtOnce) {
  auto stored = Objective<core::ObjectiveTime>(false, true);
  *stored.mutable_stargettime() = ToStored(5);
  Contest contest(stored);
  contest.Start();
  const Listener listener(contest.Find<ObjectiveTime>(0));
  // The objective completes in the frame that starts at 5 seconds.
  EXPECT_THAT(contest.ResultAt(6), ElementsAre(39, -1));
  // The match played on to 6 seconds, but the time stops at its target.
  EXPECT_EQ(contest.Find<ObjectiveTime>(0)->Time(), 5);
  // Playing to 6 seconds runs the 47 frames 0 to 46. Changed comes in each of them, and Completed
  // repeats from frame 39 on, which makes 8, while the result keeps the first frame.
  EXPECT_EQ(listener.completed, 8);
  EXPECT_EQ(listener.changed, 47);

  stored.clear_stargettime();
  Contest endless(stored);
  endless.Start();
  EXPECT_THAT(endless.ResultAt(6), SizeIs(0));
}

TEST(ObjectiveOutOfUnits, LosesWithoutUnitsOnTheFieldAndInTheArmy) {
  Contest contest(Objective<core::ObjectiveOutOfUnits>(false, true));
  contest.Start();
  Entity* last = contest.Spawn("swordsman", 0);
  contest.match->GetPlayerFaction(0)->LoadArmy({});
  EXPECT_THAT(contest.ResultAt(2), SizeIs(0));
  last->TryGetComponent<HealthComponent>()->Kill();
  // The 2 seconds before ran frames 0 to 14, so the death counts in the very next frame.
  EXPECT_THAT(contest.ResultAt(3), ElementsAre(15, 1));
  EXPECT_EQ(contest.Find<ObjectiveOutOfUnits>(0)->PercentageCompleted(), 1);
}

TEST(ObjectiveInactivity, LosesWhoDoesNothingForTooLong) {
  auto stored = Objective<core::ObjectiveInactivity>(false, true);
  *stored.mutable_sthresholdtime() = ToStored(10);
  Contest contest(stored);
  contest.Start();
  // A unit on the field keeps player 1 from being inactive, though that player deploys nothing.
  Entity* unit = contest.Spawn("swordsman", 1);
  Play(contest.match.get(), 8);
  contest.match->GetPlayerFaction(0)->Deploy("swordsman", {0, 0, -30});
  // Deploying resets the time at once, without a frame in between. The 8 idle seconds before it
  // stayed below the threshold of 10.
  EXPECT_EQ(contest.Find<ObjectiveInactivity>(0)->InactivityTime(), 0);
  contest.Damage("swordsman", 0);
  // 80 updates later, in a draw: the other player lost its unit at the same time.
  EXPECT_THAT(contest.ResultAt(20), ElementsAre(142, -1));
  EXPECT_TRUE(IsDead(unit));

  Contest idle(stored);
  idle.Start();
  // 10 seconds are 80 updates: one before the first frame and then frames 0 to 78.
  EXPECT_THAT(idle.ResultAt(12), ElementsAre(78, -1));  // the update before the first frame counts too
}

TEST(ObjectiveLibrary, FindsTheFirstSetWithAnId) {
  core::ObjectiveLibrary stored;
  *stored.add_objectivesets() = StoredEntity("duel", core::ObjectiveTime());
  *stored.add_objectivesets() = StoredEntity("duel");
  // Both sets are called "duel", and the one with a component comes first, so finding an objective
  // proves which was taken.
  const ObjectiveLibrary library(stored);
  EXPECT_TRUE(library.GetObjectiveSet("duel").HasComponent<IObjective>());
  EXPECT_THAT([&] { library.GetObjectiveSet("Duel"); },
              ThrowsMessage<std::runtime_error>("[ObjectiveLibrary] No objective-set found with id: Duel"));
}

}  // namespace
}  // namespace game
