#include <tuple>

#include "schemas/abilities.pb.h"
#include "schemas/navigation.pb.h"
#include "schemas/units.pb.h"
#include "simulation/abilities/status_effects.h"
#include "simulation/navigation/target_components.h"
#include "simulation/navigation/target_finder_components.h"
#include "simulation/units/mount_component.h"
#include "tests/simulation/battle.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

core::Target Attack(const std::string& type, int32_t priority, Fixed range = 0) {
  core::Target target;
  target.add_requirements()->set_scomponenttype("Game.Core." + type);
  target.set_priority(priority);
  *target.mutable_srange() = ToStored(range);
  return target;
}

template <class Finder>
Finder Wanting(std::initializer_list<core::Target> targets, int32_t interval = 1) {
  Finder finder;
  finder.mutable_stargets()->Assign(targets.begin(), targets.end());
  finder.set_updateinterval(interval);
  return finder;
}

core::TauntComponent Taunt(Fixed range) {
  core::TauntComponent taunt;
  *taunt.mutable_srange() = ToStored(range);
  return taunt;
}

/// Reaches the whole battlefield.
core::MeleeUnitComponent LongArm() {
  core::MeleeUnitComponent arm;
  *arm.mutable_sattackrange() = ToStored(1000);
  return arm;
}

struct Someone {
  std::string Blueprint;
  Fixed3 Position;
};

/// A battle in which one attacker looks for targets.
struct Search : Battle {
  template <class... Messages>
  explicit Search(const Fixed3& position, const Messages&... components)
      : Battle({StoredEntity("seeker", components...), StoredEntity("soldier", core::BioComponent()),
                StoredEntity("rider", core::BioComponent(), core::MountedComponent()),
                StoredEntity("tower", core::TechComponent()), StoredEntity("drone", core::DroneComponent()),
                StoredEntity("rock", core::EnvironmentComponent()), StoredEntity("bard", Taunt(10)),
                StoredEntity("ghost", core::BioComponent(), core::NonTargetableComponent()),
                StoredEntity("wall", Body(1))}),
        Seeker(Place("seeker", &Attackers, position)),
        Finder(Seeker->TryGetComponent<BaseTargetFinder>()) {}

  /// The blueprint and the place in the list, such as "tower 1".
  std::string Choose(const std::vector<Someone>& defenders) {
    std::vector<Entity*> entities;
    for (const auto& [blueprint, position] : defenders) entities.push_back(Place(blueprint, &Defenders, position));
    Finder->Update();
    const auto chosen = std::ranges::find(entities, Finder->CurrentTarget());
    if (chosen == entities.end()) return "nobody";
    return GetOriginalEntityUID(*chosen) + " " + std::to_string(chosen - entities.begin());
  }

  Entity* Seeker;
  BaseTargetFinder* Finder;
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
      // The battlefield is round, and as large as the siege says.
      {{{"soldier", {43, 0, 0}}}, "soldier 0"},
      {{{"soldier", {43, 0, 1}}}, "nobody"},
      {{{"tower", {21, 0, 0}}, {"bard", {10, 0, 0}}}, "bard 1"},
      {{{"tower", {21, 0, 0}}, {"bard", {9, 0, 0}}}, "tower 0"},
      {{{"bard", {21, 0, 0}}, {"drone", {0, 0, 0}}}, "drone 1"},
  };
  for (const auto& [defenders, chosen] : cases) {
    Search search({20, 0, 0}, LongArm(),
                  Wanting<core::ProximityTargetFinderComponent>(
                      {Attack("BioComponent", 0), Attack("EnvironmentComponent", -1), Attack("DroneComponent", 1001),
                       Attack("TechComponent", 2, 10)}));
    EXPECT_EQ(search.Choose(defenders), chosen) << &chosen - &cases[0].chosen;
  }
}

TEST(TargetFinder, SearchesOnItsSide) {
  enum Seeker { Calm, Frenzied, WithoutSide };
  const struct {
    int side;
    Seeker seeker;
    std::string chosen;
  } cases[] = {
      {core::Enemies, Calm, "enemy"},         {core::Friendlies, Calm, "friend"},
      {core::Both, Calm, "friend"},           {3, Calm, "enemy"},
      {core::Enemies, Frenzied, "friend"},    {core::Friendlies, Frenzied, "friend"},
      {core::Enemies, WithoutSide, "friend"},
  };
  for (const auto& [side, seeker, chosen] : cases) {
    auto finder = Wanting<core::ProximityTargetFinderComponent>({core::Target()});
    finder.set_factiontype(static_cast<core::TargetFinderType>(side));
    Search search({}, LongArm(), finder);
    search.Place("soldier", &search.Attackers, {5, 0, 0});
    search.Place("soldier", &search.Defenders, {10, 0, 0});
    if (seeker == Frenzied) search.Seeker->AddComponent<FrenziedComponent>();
    if (seeker == WithoutSide) SetFaction(search.Seeker, nullptr);
    search.Finder->Update();
    ASSERT_NE(search.Finder->CurrentTarget(), nullptr);
    EXPECT_EQ(IsFriendly(search.Finder->CurrentTarget(), search.Attackers.Identifier()) ? "friend" : "enemy", chosen)
        << side << " " << seeker;
  }
}

/// The numbers of the updates, out of 25, in which the finder searches.
std::vector<int> Searches(Search* search) {
  struct Counter {
    void OnChanged(Component*) { updates.push_back(update); }
    int update = 0;
    std::vector<int> updates;
  } counter;
  search->Finder->Changed.Add<&Counter::OnChanged>(&counter);
  for (counter.update = 1; counter.update <= 25; ++counter.update) search->Finder->Update();
  search->Finder->Changed.Remove<&Counter::OnChanged>(&counter);
  return counter.updates;
}

TEST(TargetFinder, SearchesFromTimeToTime) {
  const auto finder = [](int32_t interval) { return Wanting<core::ProximityTargetFinderComponent>({}, interval); };
  const Fixed quarter = Fixed::One / 4;
  const struct {
    Fixed3 position;
    std::vector<int> searches;
  } cases[] = {
      {{0, 0, 0}, {1, 11, 21}},
      {{quarter, 0, 1 + quarter}, {7, 17}},        // 2 + 12
      {{-quarter, 0, -1 - quarter}, {5, 15, 25}},  // -3 - 13
  };
  for (const auto& [position, searches] : cases) {
    Search search(position, LongArm(), finder(10));
    EXPECT_EQ(Searches(&search), searches) << position.ToString();
  }

  for (const int32_t interval : {1, 0, -5}) {
    Search search({quarter, 0, 0}, LongArm(), finder(interval));
    EXPECT_EQ(Searches(&search).size(), 25);
  }

  Search flying({0, 1, 0}, LongArm(), finder(10));
  EXPECT_THAT(Searches(&flying), IsEmpty());
  flying.Seeker->AddComponent<MountedComponent>();
  EXPECT_THAT(Searches(&flying), ElementsAre(1, 11, 21));
}

TEST(TargetFinder, KeepsItsTargetUntilTheNextSearchOrAChangeOfSides) {
  struct Duel : Search {
    Duel() : Search({}, LongArm(), Wanting<core::ProximityTargetFinderComponent>({core::Target()}, 10)) {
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
  for (const auto& [what, happens, isKept] : cases) {
    Duel duel;
    ASSERT_EQ(duel.Finder->CurrentTarget(), duel.Target);
    happens(&duel);
    duel.Finder->Update();
    EXPECT_EQ(duel.Finder->CurrentTarget() == duel.Target, isKept) << what;
    EXPECT_EQ(duel.Finder->CurrentTargetID(), isKept ? duel.Target->UID() : "") << what;
  }

  Duel duel;
  const auto snapshot = duel.Finder->Clone();
  EXPECT_EQ(ComponentAs<BaseTargetFinder>(snapshot.get())->CurrentTargetID(), duel.Target->UID());
  EXPECT_EQ(ComponentAs<BaseTargetFinder>(snapshot.get())->CurrentTarget(), nullptr);
}

TEST(TargetFinder, FollowsItsTargetOnceAndNotBeyondItsEnd) {
  struct Counter {
    void OnChanged(Component*) { ++changes; }
    int changes = 0;
  } counter;
  Search search({}, LongArm(), Wanting<core::ProximityTargetFinderComponent>({core::Target()}));
  Entity* target = search.Place("soldier", &search.Defenders, {5, 0, 0});
  search.Finder->Update();
  search.Finder->Update();
  search.Finder->Changed.Add<&Counter::OnChanged>(&counter);
  SetFaction(target, &search.Attackers);
  EXPECT_EQ(counter.changes, 1);

  SetFaction(target, &search.Defenders);
  search.Finder->Update();
  search.Seeker->DestroyComponent(search.Finder);
  SetFaction(target, &search.Attackers);
  search.ActiveEntities.Unregister(target);
  EXPECT_EQ(counter.changes, 2);
}

}  // namespace
}  // namespace game
