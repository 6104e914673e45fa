#include <gmock/gmock.h>

#include "simulation/abilities/add_component_on_hit_component.h"
#include "simulation/abilities/invisiblity_component.h"
#include "simulation/abilities/leeches.h"
#include "simulation/abilities/stat_modifiers.h"
#include "simulation/abilities/status_effects.h"
#include "simulation/combat/health_component.h"
#include "simulation/entities/entity_extensions.h"
#include "tests/components.h"
#include "tests/simulation/abilities/unit_in_match.h"

namespace game {
namespace {

class Club final : public TestComponent<Club>, public IDamageDealer {};

core::HealthComponent Health(Fixed health) {
  core::HealthComponent stored;
  *stored.mutable_smaxhealth() = Levels({health});
  return stored;
}

/// A unit with a club, and two targets: a stunned one, and one without health.
struct Fight {
  Fight() {
    RegisterTestComponent<Club>();
    club = match.unit.AddComponent<Club>();
    auto* health = stunned.TryGetComponent<HealthComponent>();
    health->SetConfig(&match.config);
    health->Initialize();
  }
  void Hit(Fixed power) {
    DamageData damage;
    damage.Instigator = &match.unit;
    damage.Power = power;
    ImpactData impact;
    impact.Targets = {{&stunned, damage}, {&rock, damage}};
    club->Impact.Raise(club, impact);
  }

  UnitInMatch match;
  Club* club;
  Entity stunned{StoredEntity("stunned", Health(8), core::StunnedComponent())};
  Entity rock{"rock"};
};

TEST(Leeches, TurnDamageIntoDamageUpToTheirCap) {
  core::DamageLeechComponent stored;
  *stored.mutable_smodifier() = Levels({Fixed(0.001953125)});
  *stored.mutable_smaxboost() = ToStored(Fixed::Half);
  Fight fight;
  auto* leech = fight.match.Add<DamageLeechComponent>(stored);
  fight.Hit(999);  // the leech hasn't subscribed yet
  fight.match.timeline.Update();
  fight.match.timeline.Update();
  for (const auto& [power, damage] : {std::pair<Fixed, Fixed>{0, 4}, {128, 5}, {128, 6}, {999, 6}}) {
    fight.Hit(power);
    EXPECT_EQ(GetModifiedDamage(&fight.match.unit, nullptr, 4), damage);
  }
  const Fixed leeched = leech->LeechedAmount();
  const auto clone = leech->Clone();
  EXPECT_EQ(static_cast<DamageLeechComponent&>(*clone).LeechedAmount(), leeched);
  fight.match.unit.DestroyComponent(leech);
  fight.Hit(1);
  EXPECT_EQ(leech->LeechedAmount(), leeched);
}

TEST(Leeches, HealByThePartOfWhatCounts) {
  const std::pair<const char*, Fixed> cases[] = {
      {"", 60}, {"Game.Core.StunnedComponent", 60}, {"Game.Core.SlowedComponent", 50}};
  for (const auto& [filter, healed] : cases) {
    core::HealthLeechComponent stored;
    stored.set_scomponentfilter(filter);
    *stored.mutable_shealpercentage() = Levels({Fixed(0.25)});
    Fight fight;
    fight.match.Add<HealthComponent>(Health(100))->SetHealth(50);
    fight.match.Add<HealthLeechComponent>(stored);
    fight.match.timeline.Update();
    fight.Hit(40);
    EXPECT_EQ(GetHealth(&fight.match.unit), healed) << filter;
  }
}

TEST(Invisiblity, EndsForAWhileAfterEachHitOfItsUnit) {
  const std::pair<Fixed, int> cases[] = {{1, 4}, {Fixed::Half, 8}};
  for (const auto& [timeScale, visibleFrames] : cases) {
    Fight fight;
    Entity* unit = &fight.match.unit;
    core::TimeModifierComponent time;
    *time.mutable_smodifier() = Levels({timeScale});
    fight.match.Add<TimeModifierComponent>(time);
    GiveInvisiblity(unit, 20);
    fight.match.timeline.Update();
    EXPECT_FALSE(IsTargetable(unit));
    fight.Hit(0);
    EXPECT_FALSE(IsTargetable(unit));
    int visible = 0;
    for (int frame = 0; frame < 20; ++frame) {
      fight.match.timeline.Update();
      visible += IsTargetable(unit);
    }
    EXPECT_EQ(visible, visibleFrames);
    EXPECT_FALSE(IsTargetable(unit));

    GiveInvisiblity(unit, 20);  // replaces the first
    fight.match.RunUntil(30);
    EXPECT_FALSE(IsTargetable(unit));
    fight.match.RunUntil(40);
    EXPECT_TRUE(IsTargetable(unit));
  }
}

TEST(AddComponentOnHit, GivesEachTargetACopyAtTheLevelOfTheUnit) {
  core::AddComponentOnHitComponent stored;
  AnyUtils::Set(stored.mutable_svalue(), core::SlowedComponent());
  Fight fight;
  SetRuntimeLevel(&fight.match.unit, 5);
  fight.match.Add<AddComponentOnHitComponent>(stored);
  stored.set_scomponentfilter("Game.Core.StunnedComponent");
  AnyUtils::Set(stored.mutable_svalue(), core::FrenziedComponent());
  fight.match.Add<AddComponentOnHitComponent>(stored);
  fight.match.timeline.Update();
  fight.Hit(0);
  for (const Entity* target : {&fight.stunned, &fight.rock}) {
    const auto* slow = target->TryGetComponent<SlowedComponent>();
    ASSERT_TRUE(slow);
    EXPECT_EQ(slow->Level(), 5);
    EXPECT_EQ(slow->SourceEntity(), &fight.match.unit);
  }
  EXPECT_TRUE(IsFrenzied(&fight.stunned));
  EXPECT_FALSE(IsFrenzied(&fight.rock));
}

TEST(AddComponentOnHit, NamesDataThatIsNoComponent) {
  core::AddComponentOnHitComponent stored;
  AnyUtils::Set(stored.mutable_svalue(), core::SFixed());
  Fight fight;
  fight.match.Add<AddComponentOnHitComponent>(stored);
  fight.match.timeline.Update();
  EXPECT_THAT([&] { fight.Hit(1); },
              testing::ThrowsMessage<std::runtime_error>(
                  "[AddComponentOnHitComponent] Unable to add component: type.googleapis.com/game.core.SFixed"));
}

}  // namespace
}  // namespace game
