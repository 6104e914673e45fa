/*
 * Runs areas that damage, heal or lend components in small battles and compares the outcome with
 * the battle's log or the unit's time scale. Each case builds its own `Battle` from stored
 * entities, places the targets first and the area last, and then lets time run. Values given as
 * `Levels` are lists by level, so areas placed at level 2 use the second entry, or the last one if
 * the list is shorter.
 */
#include "simulation/combat/area_effects.h"

#include <gmock/gmock.h>

#include "simulation/abilities/status_effects.h"
#include "tests/simulation/battle.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::ThrowsMessage;

core::AreaTargetterComponent Area() {
  core::AreaTargetterComponent area;
  *area.mutable_sradius() = Levels({5});
  return area;
}

// `shots` is a list by level and not a series of volleys: {1, 3} means three shots at level 2.
// They come `delay` apart, the first one after the first delay.
core::DamageOnAreaComponent Damage(Fixed delay, std::initializer_list<int32_t> shots) {
  core::DamageOnAreaComponent damage;
  *damage.mutable_sdelay() = ToStored(delay);
  damage.mutable_sshots()->Add(shots.begin(), shots.end());
  *damage.mutable_spower() = Levels({10, 40});
  *damage.mutable_sarmorpiercing() = Levels({0, Fixed::Half});
  return damage;
}

core::HealOnAreaComponent Healing(Fixed delay) {
  core::HealOnAreaComponent healing;
  *healing.mutable_sdelay() = ToStored(delay);
  *healing.mutable_samount() = Levels({10, 30});
  return healing;
}

// At level 2 a shot has a power of 40. The knight loses all of it, the golem with its second
// `Health` argument of 1 only half. With a delay of 0.5 the shots land at 0.75, 1.25 and 1.75,
// with none they all land at 0.25, and a count of -2 still gives one. The knight is gone after the
// second shot, so the third finds only the golem.
TEST(AreaEffects, HitAndHealAllTargetsOfTheMoment) {
  struct Case {
    core::Entity power;
    std::vector<std::string> log;
  };
  const core::CleanupComponent cleanup;
  for (const auto& [power, log] : std::initializer_list<Case>{
           {StoredEntity("three shots", cleanup, Area(), Damage(Fixed::Half, {1, 3})),
            {"0.75 knight 80 > 40", "0.75 golem 80 > 60", "1.25 knight 40 > 0", "1.25 knight leaves",
             "1.25 golem 60 > 40", "1.75 golem 40 > 20", "1.75 three shots leaves"}},
           {StoredEntity("all at once", cleanup, Area(), Damage(0, {3})),
            {"0.25 knight 80 > 40", "0.25 golem 80 > 60", "0.25 knight 40 > 0", "0.25 knight leaves",
             "0.25 golem 60 > 40", "0.25 golem 40 > 20", "0.375 all at once leaves"}},
           {StoredEntity("at least one", cleanup, Area(), Damage(Fixed::Half, {-2})),
            {"0.75 knight 80 > 40", "0.75 golem 80 > 60", "0.75 at least one leaves"}},
           {StoredEntity("healing", cleanup, Area(), Healing(1)),
            {"1.25 knight 80 > 100", "1.25 golem 80 > 100", "1.25 healing leaves"}},
           {StoredEntity("without an area", cleanup, Damage(0, {2}), Healing(1)), {"1.25 without an area leaves"}},
       }) {
    Battle battle{StoredEntity("knight", Health(100), Body(1)), StoredEntity("golem", Health(100, 1), Body(1)),
                  StoredEntity("rock", Body(1)), power};
    // Stands in the area but has no health, so it must never show up in the log.
    battle.Place("rock", &battle.Defenders, {});
    for (const char* unit : {"knight", "golem"}) {
      // Leaves room for healing, but less than the 30 points of level 2: 80 + 30 stops at the
      // maximum of 100.
      battle.Place(unit, &battle.Defenders, {})->TryGetComponent<HealthComponent>()->SetHealth(80);
    }
    battle.Place(power.uid(), &battle.Attackers, {}, 2);
    // Drops what placing the units has logged.
    battle.Log.clear();
    battle.RunUntil(3);
    EXPECT_EQ(battle.Log, log) << power.uid();
  }
}

TEST(AddComponentOnArea, GivesAndTakesBack) {
  enum class End { ItsTime, ItsDeath };
  struct Case {
    const char* what;
    bool removeOnExit, removeOnDestroyed;
    // 9 s outlast the whole run, while 0.375 s are over before the second sample, taken 0.5 s
    // after the start.
    Fixed duration;  // of the given component
    End end;
    // 3 is the haste of level 2, and 1 means that the unit has none.
    std::vector<Fixed> timeScales;  // inside, outside, back inside, and after the end
  };
  for (const Case& each : {
           Case{"for good", false, false, 9, End::ItsTime, {3, 3, 3, 3}},
           {"inside only", true, false, 9, End::ItsTime, {3, 1, 3, 3}},
           {"until the area ends", false, true, 9, End::ItsTime, {3, 3, 3, 1}},
           {"until the area dies", true, true, 9, End::ItsDeath, {3, 1, 3, 1}},
           {"not again when it is over", false, false, Fixed(0.375), End::ItsTime, {3, 1, 1, 1}},
       }) {
    core::TimeModifierComponent haste;
    haste.set_limitedtime(true);
    *haste.mutable_sduration() = Levels({each.duration});
    *haste.mutable_smodifier() = Levels({2, 3});
    core::AddComponentOnAreaComponent stored;
    *stored.mutable_sduration() = Levels({2});
    stored.set_removeonexitarea(each.removeOnExit);
    stored.set_removeondestroyed(each.removeOnDestroyed);
    AnyUtils::Set(stored.mutable_svalue(), haste);

    Battle battle{StoredEntity("unit", Body(1)), StoredEntity("area", Area(), stored)};
    Entity* unit = battle.Place("unit", &battle.Attackers, {});
    Entity* area = battle.Place("area", &battle.Attackers, {}, 2);
    std::vector<Fixed> timeScales;
    // The radius is 5, so 50 is well outside. The samples are 0.25 s apart and all fall within the
    // 2 s that the area lasts.
    for (const Fixed x : {0, 50, 0}) {
      SetPosition(unit, {x, 0, 0});
      battle.RunUntil(battle.Time.CurrentTime() + Fixed(0.25));
      timeScales.push_back(GetTimeScale(unit));
    }
    if (each.end == End::ItsDeath) area->AddComponent<DeadComponent>();
    // Later than the end of the area, but before a haste of 9 s runs out, so the last sample shows
    // only what the area itself took back.
    battle.RunUntil(3);
    timeScales.push_back(GetTimeScale(unit));
    EXPECT_EQ(timeScales, each.timeScales) << each.what;
    // An area that has served its time has finished its behaviour, whereas one that died midway
    // still holds it.
    EXPECT_EQ(HasAtomicBehaviour(area), each.end == End::ItsDeath) << each.what;
  }
}

TEST(AddComponentOnArea, WithoutADurationServesThoseOfTheMoment) {
  core::SlowedComponent slowed;
  *slowed.mutable_sduration() = Levels({9});
  core::AddComponentOnAreaComponent stored;
  AnyUtils::Set(stored.mutable_svalue(), slowed);
  Battle battle{StoredEntity("unit", Body(1)), StoredEntity("area", core::CleanupComponent(), Area(), stored)};
  const Entity* unit = battle.Place("unit", &battle.Attackers, {});
  const Entity* area = battle.Place("area", &battle.Attackers, {});
  battle.RunUntil(1);
  ASSERT_TRUE(IsSlowed(unit));
  // The area has left by now, but the slowness it gave lasts 9 s and still names it as the source.
  // The pointer is only compared.
  EXPECT_EQ(unit->TryGetComponent<SlowedComponent>()->SourceEntity(), area);
  EXPECT_EQ(battle.Log.back(), "0.375 area leaves");
}

TEST(AddComponentOnArea, NamesDataThatIsNoComponent) {
  core::AddComponentOnAreaComponent stored;
  // `SFixed` is a valid message but not a component. Placing the area accepts it, and the error
  // only comes with the next update.
  AnyUtils::Set(stored.mutable_svalue(), core::SFixed());
  Battle battle{StoredEntity("unit", Body(1)), StoredEntity("area", Area(), stored)};
  battle.Place("unit", &battle.Attackers, {});
  battle.Place("area", &battle.Attackers, {});
  EXPECT_THAT([&] { battle.Time.Update(); },
              ThrowsMessage<std::runtime_error>(
                  "[AddComponentOnAreaComponent] Unable to add component: type.googleapis.com/game.core.SFixed"));
}

}  // namespace
}  // namespace game
