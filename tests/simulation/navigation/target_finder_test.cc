/*
 * Checks how target finders rate candidates, when they search and how long they keep a target.
 * Most tests use Search, a battle with one attacking seeker: they place other entities, call
 * Update on its finder and look at CurrentTarget. Helpers turn this into short texts or lists of
 * update numbers, so that cases fit in tables. The last test instead runs whole Skirmish battles
 * and compares each choice with the plain reference. Many expectations depend on the seeker's
 * position, which affects both distances and the updates in which it searches.
 */
#include <gmock/gmock.h>

#include "simulation/abilities/status_effects.h"
#include "simulation/navigation/target_finder_components.h"
#include "tests/simulation/navigation/skirmish.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// A unit whose range covers the whole battlefield.
core::Entity Farsighted(std::initializer_list<core::Target> targets, int32_t interval = 1, int side = core::Enemies) {
  auto finder = Seeking<core::ProximityTargetFinderComponent>(targets, interval);
  // The side is a plain int because one test passes 3, which must work like Enemies.
  finder.set_factiontype(static_cast<core::TargetFinderType>(side));
  return StoredEntity("seeker", Sword(1000), finder);
}

struct Someone {
  std::string Blueprint;
  Fixed3 Position;
};

/// A battle in which one attacker looks for targets.
struct Search : Battle {
  // Each blueprint shows one trait or a pair of them: rider and minstrel are mounted, ghost can't
  // be targeted, and wall has a body but matches none of the wishes used here.
  explicit Search(const core::Entity& seeker, const Fixed3& position = {})
      : Battle({
            seeker,
            StoredEntity("soldier", core::BioComponent()),
            StoredEntity("rider", core::BioComponent(), core::MountedComponent()),
            StoredEntity("tower", core::TechComponent()),
            StoredEntity("drone", core::DroneComponent()),
            StoredEntity("rock", core::EnvironmentComponent()),
            StoredEntity("bard", Taunt()),
            StoredEntity("minstrel", Taunt(), core::MountedComponent()),
            StoredEntity("ghost", core::BioComponent(), core::NonTargetableComponent()),
            StoredEntity("wall", Body(1)),
            StoredEntity("ring", Side({4, 0, 0}, {1, 1, 9}), Side({-4, 0, 0}, {1, 1, 9}), Side({0, 0, 4}, {9, 1, 1}),
                         Side({0, 0, -4}, {9, 1, 1}), Health(100), core::NavigationBlockerComponent()),
        }),
        Seeker(Place(seeker.uid(), &Attackers, position)),
        Finder(Seeker->TryGetComponent<BaseTargetFinder>()) {}

  /// Places the defenders and returns the chosen one's blueprint and index, such as "tower 1".
  std::string Choose(const std::vector<Someone>& defenders) {
    std::vector<Entity*> entities;
    for (const auto& [blueprint, position] : defenders) entities.push_back(Place(blueprint, &Defenders, position));
    // Updates just once, so the seeker has to be due for a search at its first update.
    Finder->Update();
    const auto chosen = std::ranges::find(entities, Finder->CurrentTarget());
    // A target that is not among the defenders placed here also counts as "nobody".
    if (chosen == entities.end()) return "nobody";
    return GetOriginalEntityUID(*chosen) + " " + std::to_string(chosen - entities.begin());
  }

  // Declared before Finder, because the constructor looks up the finder on the entity placed here.
  Entity* Seeker;
  BaseTargetFinder* Finder;

 private:
  static core::TauntComponent Taunt() {
    core::TauntComponent taunt;
    *taunt.mutable_srange() = ToStored(10);
    return taunt;
  }
  // Four of these, 4 away from the middle and 9 long, form a closed square. A unit in the middle
  // of a ring can't be reached on foot.
  static core::BoxColliderComponent Side(const Fixed3& center, const Fixed3& size) {
    core::BoxColliderComponent side;
    *side.mutable_scenter() = ToStored(center);
    *side.mutable_ssize() = ToStored(size);
    return side;
  }
};

TEST(TargetFinder, ChoosesTheMostImportantAndThenTheNearest) {
  const struct {
    std::vector<Someone> defenders;
    std::string chosen;
  } cases[] = {
      {{}, "nobody"},
      {{{"soldier", {0, 0, 0}}, {"tower", {11, 0, 0}}}, "tower 1"},
      {{{"soldier", {0, 0, 0}}, {"tower", {10, 0, 0}}}, "soldier 0"},  // a tower has to be nearer than 10
      {{{"soldier", {0, 0, 0}}, {"soldier", {20, 0, 20}}, {"soldier", {20, 30, 19}}}, "soldier 2"},
      {{{"soldier", {20, 0, 10}}, {"soldier", {20, 0, -10}}}, "soldier 0"},
      {{{"rock", {21, 0, 0}}, {"ghost", {21, 0, 0}}, {"wall", {21, 0, 0}}}, "nobody"},
      // The battlefield is a circle with the map's BattlefieldRadius, here 43.
      {{{"soldier", {43, 0, 0}}}, "soldier 0"},
      {{{"soldier", {43, 0, 1}}}, "nobody"},
      {{{"tower", {21, 0, 0}}, {"bard", {10, 0, 0}}}, "bard 1"},
      {{{"tower", {21, 0, 0}}, {"bard", {9, 0, 0}}}, "tower 0"},
      {{{"bard", {21, 0, 0}}, {"drone", {0, 0, 0}}}, "drone 1"},
  };
  for (const auto& [defenders, chosen] : cases) {
    // Distances count from (20, 0, 0). The bard's taunt has a range of 10, so at x = 10 it beats
    // the tower, and at x = 9 it doesn't. A drone's 1001 is above even a taunt. The negative wish
    // for rocks never makes one a target. Height is ignored: the soldier at (20, 30, 19) is 19
    // away and beats the one at 20. At equal distance the first one placed wins.
    Search search(Farsighted({Wish("BioComponent", 0), Wish("EnvironmentComponent", -1), Wish("DroneComponent", 1001),
                              Wish("TechComponent", 2, 10)}),
                  {20, 0, 0});
    EXPECT_EQ(search.Choose(defenders), chosen) << &chosen - &cases[0].chosen;
  }
}

TEST(TargetFinder, SearchesOnOneSideOrOnBoth) {
  enum State { Calm, Frenzied, WithoutFaction };
  const struct {
    int side;
    State state;
    bool findsFriends, findsOpponents;
  } cases[] = {
      {core::Enemies, Calm, false, true},    {core::Friendlies, Calm, true, false},
      {core::Both, Calm, true, true},        {3, Calm, false, true},
      {core::Enemies, Frenzied, true, true}, {core::Friendlies, WithoutFaction, true, true},
  };
  // Being frenzied or without a faction overrides the configured side, and both sides are
  // searched.
  for (const auto& [side, state, findsFriends, findsOpponents] : cases) {
    for (const bool isFriend : {true, false}) {
      // A target rule without requirements matches anybody.
      Search search(Farsighted({core::Target()}, 1, side));
      search.Place("soldier", isFriend ? &search.Attackers : &search.Defenders, {5, 0, 0});
      if (state == Frenzied) search.Seeker->AddComponent<FrenziedComponent>();
      if (state == WithoutFaction) SetFaction(search.Seeker, nullptr);
      search.Finder->Update();
      EXPECT_EQ(search.Finder->CurrentTarget() != nullptr, isFriend ? findsFriends : findsOpponents)
          << side << ' ' << state << ' ' << isFriend;
    }
  }
}

/// Runs 25 updates and returns the numbers of those in which the finder searched.
std::vector<int> Searches(Search* search) {
  std::vector<int> updates;
  for (int update = 1; update <= 25; ++update) {
    // Each update gets a new target, which is unregistered afterwards, and the finder then drops
    // it. So a target after Update proves that this very update searched.
    Entity* target = search->Place("soldier", &search->Defenders, {5, 0, 0});
    search->Finder->Update();
    if (search->Finder->CurrentTarget()) updates.push_back(update);
    search->ActiveEntities.Unregister(target);
  }
  return updates;
}

TEST(TargetFinder, SearchesFromTimeToTime) {
  const Fixed quarter = Fixed::One / 4;
  // The position spreads the searches over time. Ten times each coordinate, rounded down, is added
  // up, and the updates listed are those where the number of earlier updates plus the absolute
  // value of that sum is a multiple of 10. For 2 + 12 = 14 the first is update 7, as 6 + 14 = 20.
  // For -3 - 13 = -16 it is update 5, as 4 + 16 = 20.
  const struct {
    Fixed3 position;
    std::vector<int> searches;
  } cases[] = {
      {{0, 0, 0}, {1, 11, 21}},
      {{quarter, 0, 1 + quarter}, {7, 17}},        // 2 + 12
      {{-quarter, 0, -1 - quarter}, {5, 15, 25}},  // -3 - 13
  };
  for (const auto& [position, searches] : cases) {
    Search search(Farsighted({core::Target()}, 10), position);
    EXPECT_EQ(Searches(&search), searches) << position.ToString();
  }

  // An interval of 1 or less means a search at every update; 0 must not end in a division by zero.
  for (const int32_t interval : {1, 0, -5}) {
    Search search(Farsighted({core::Target()}, interval), {quarter, 0, 0});
    EXPECT_EQ(Searches(&search).size(), 25);
  }

  // A unit above the ground doesn't search unless it is mounted.
  Search flying(Farsighted({core::Target()}, 10), {0, 1, 0});
  EXPECT_THAT(Searches(&flying), IsEmpty());
  flying.Seeker->AddComponent<MountedComponent>();
  // The 25 updates in the air are not counted. If they were, the searches would now come at 6 and
  // 16.
  EXPECT_THAT(Searches(&flying), ElementsAre(1, 11, 21));
}

TEST(TargetFinder, KeepsItsTargetUntilTheNextSearchOrAChangeOfSides) {
  struct Duel : Search {
    // With an interval of 10 the next Update doesn't search, so what is checked after it is
    // whether the finder kept its target in between.
    Duel() : Search(Farsighted({core::Target()}, 10)) {
      Target = Place("soldier", &Defenders, {5, 0, 0});
      Finder->Update();
    }
    Entity* Target;
  };
  const struct {
    const char* what;
    void (*happens)(Duel*);
    bool isKept;
  } cases[] = {
      {"nothing", [](Duel*) {}, true},
      {"hides", [](Duel* duel) { duel->Target->AddComponent<NonTargetableComponent>(); }, true},
      {"leaves", [](Duel* duel) { duel->ActiveEntities.Unregister(duel->Target); }, false},
      {"changes sides", [](Duel* duel) { SetFaction(duel->Target, &duel->Attackers); }, false},
      {"seeker changes sides", [](Duel* duel) { SetFaction(duel->Seeker, &duel->Defenders); }, false},
      {"seeker gets mad", [](Duel* duel) { duel->Seeker->AddComponent<FrenziedComponent>(); }, false},
  };
  // Hiding doesn't end a choice already made; NonTargetableComponent matters only in the next
  // search. Leaving or changing sides ends it at once, and the ID is then empty.
  for (const auto& [what, happens, isKept] : cases) {
    Duel duel;
    ASSERT_EQ(duel.Finder->CurrentTarget(), duel.Target);
    happens(&duel);
    duel.Finder->Update();
    EXPECT_EQ(duel.Finder->CurrentTarget() == duel.Target, isKept) << what;
    EXPECT_EQ(duel.Finder->CurrentTargetID(), isKept ? duel.Target->UID() : "") << what;
  }

  Duel duel;
  // A clone keeps the ID of the target, but not the pointer to it.
  const auto snapshot = duel.Finder->Clone();
  EXPECT_EQ(ComponentAs<BaseTargetFinder>(snapshot.get())->CurrentTargetID(), duel.Target->UID());
  EXPECT_EQ(ComponentAs<BaseTargetFinder>(snapshot.get())->CurrentTarget(), nullptr);
}

TEST(TargetFinder, FollowsItsTargetOnceAndNotBeyondItsEnd) {
  struct Counter {
    void OnChanged(Component*) { ++changes; }
    int changes = 0;
  };
  const std::initializer_list<void (*)(Search*)> ends = {
      [](Search* search) { search->Seeker->DestroyComponent(search->Finder); },
      [](Search* search) { search->Seeker->AddComponent<DeadComponent>(); },
  };
  for (const auto end : ends) {
    // Declared before the search, so that it outlives the finder that calls it.
    Counter counter;
    Search search(Farsighted({core::Target()}));
    Entity* target = search.Place("soldier", &search.Defenders, {5, 0, 0});
    search.Finder->Update();
    // Choosing the same target again must not subscribe to it a second time, or the change of
    // sides below would be counted twice.
    search.Finder->Update();
    search.Finder->Changed.Add<&Counter::OnChanged>(&counter);
    SetFaction(target, &search.Attackers);
    EXPECT_EQ(counter.changes, 1);

    SetFaction(target, &search.Defenders);
    // The finder takes the target up again, so there is something to let go of when it ends.
    search.Finder->Update();
    end(&search);
    // After its end the finder must not react to either of these events; the total of 2 leaves
    // room for only one change since the last check.
    SetFaction(target, &search.Attackers);
    search.ActiveEntities.Unregister(target);
    EXPECT_EQ(counter.changes, 2);
  }
}

TEST(TargetFinder, ChoosesByWhatTheUnitCanDo) {
  // The pointer only tells the compiler which Finder to use. It is null and must not be read.
  const auto seek = []<class Finder>(Finder*, const auto&... parts) {
    // The two priorities differ by one, so that the extra point for a target within shot makes
    // them equal.
    return StoredEntity("seeker", parts..., Seeking<Finder>({Wish("BioComponent", 5), Wish("TechComponent", 6)}));
  };
  const core::NavigationAgentComponent legs;
  const core::Entity melee = seek(static_cast<core::MeleeUnitTargetFinderComponent*>(nullptr), legs);
  const core::Entity breaker = seek(static_cast<core::WallDestroyMeleeUnitTargetFinderComponent*>(nullptr), legs);
  const core::Entity ranged = seek(static_cast<core::RangedUnitTargetFinderComponent*>(nullptr), legs, Bow(10));
  const core::Entity turret = seek(static_cast<core::TurretTargetFinderComponent*>(nullptr), Ballista(5, 10));
  const core::Entity proximity = seek(static_cast<core::ProximityTargetFinderComponent*>(nullptr), Sword(10));
  // For the ranged unit, the soldier at (6, 9, 0) is 6 away on the ground and can be shot: 5 + 1 =
  // 6 equals the tower's 6, and the soldier is nearer. With a wall in between it stays at 5 and
  // the tower wins. A tower at exactly 10 is within shot and gets 7. The turret measures in space
  // instead: (3, 4, 0) is 5 away, just far enough, while (6, 9, 0) is beyond 10.
  const struct {
    const core::Entity& seeker;
    std::vector<Someone> defenders;
    std::string chosen;
  } cases[] = {
      // Melee units choose only targets that they can walk to.
      {melee, {{"rider", {5, 0, 0}}, {"minstrel", {5, 0, 0}}, {"soldier", {9, 0, 0}}}, "soldier 2"},
      {melee, {{"soldier", {15, 0, 0}}, {"ring", {15, 0, 0}}}, "nobody"},
      {breaker, {{"soldier", {15, 0, 0}}, {"ring", {15, 0, 0}}}, "ring 1"},
      {breaker, {{"soldier", {5, 0, 0}}, {"ring", {15, 0, 0}}}, "soldier 0"},

      // A target that can be hit without moving gets one more point of priority.
      {ranged, {{"tower", {12, 0, 0}}, {"soldier", {6, 9, 0}}}, "soldier 1"},
      {ranged, {{"tower", {12, 0, 0}}, {"soldier", {6, 0, 0}}, {"wall", {3, 0, 0}}}, "tower 0"},
      {ranged, {{"tower", {0, 0, 10}}, {"soldier", {6, 0, 0}}}, "tower 0"},
      {ranged, {{"soldier", {15, 0, 0}}, {"ring", {15, 0, 0}}}, "nobody"},
      {ranged, {{"rider", {15, 0, 0}}, {"ring", {15, 0, 0}}}, "rider 0"},
      {ranged, {{"rider", {15, 0, 0}}, {"ring", {15, 0, 0}}, {"soldier", {20, 0, 20}}}, "soldier 2"},

      {turret, {{"bard", {4, 0, 0}}, {"soldier", {10, 0, 0}}}, "soldier 1"},
      {turret, {{"soldier", {3, 4, 0}}}, "soldier 0"},
      {turret, {{"soldier", {6, 9, 0}}}, "nobody"},
      {turret, {{"soldier", {6, 0, 0}}, {"wall", {3, 0, 0}}}, "nobody"},

      {proximity, {{"soldier", {6, 0, 8}}, {"wall", {3, 0, 4}}}, "soldier 0"},
      {proximity, {{"soldier", {6, 9, 0}}}, "nobody"},
  };
  for (const auto& each : cases) {
    Search search(each.seeker);
    EXPECT_EQ(search.Choose(each.defenders), each.chosen) << "case " << &each - cases;
  }
}

/// Skipping the expensive tests for candidates that can't win must not change the result, nor must what earlier
/// searches know of candidates that have changed since.
TEST(TargetFinder, ChoosesAsIfItRatedEverybody) {
  // Each seed gives another battle with 80 units, so a failure can be repeated from the printed
  // seed.
  for (int32_t seed = 0; seed < 20; ++seed) {
    const Skirmish skirmish(40, seed);
    int found = 0;
    for (Entity* unit : skirmish.units) {
      auto* finder = unit->TryGetComponent<BaseTargetFinder>();
      finder->Update();
      // Units above the ground don't search unless mounted, while the reference always does, so
      // the two can't be compared for them.
      if (!IsGrounded(unit) && !IsMounted(unit)) continue;
      Entity* target = finder->CurrentTarget();
      ASSERT_EQ(target, plain::FindTarget(*finder, skirmish.Physics)) << seed << " " << unit->UID();
      if (!target) continue;
      ++found;
      // Changing targets while the loop runs makes what earlier searches learned about them
      // outdated for the finders that follow. The count includes only successful searches; at 36 a
      // target gets both changes.
      if (found % 4 == 0) target->AddComponent<NonTargetableComponent>();
      if (found % 9 == 0) GiveTaunt(target, 8);
    }
  }
}

}  // namespace
}  // namespace game
