/*
 * Checks whom an explosion reaches, how much power is left at a distance and when it reports its
 * impact. The tests set one off in the middle of a small crowd, let the battle run and compare the
 * health that everybody lost. Power falls linearly from the centre to the rim unless the falloff
 * is turned off, and the distance is measured to a unit's collider rather than to its centre. The
 * faction filter is applied from the side of the instigator, or of the explosion itself if it has
 * none.
 */
#include <gmock/gmock.h>

#include "simulation/abilities/status_effects.h"
#include "simulation/combat/damage_component.h"
#include "simulation/physics/collider_components.h"
#include "tests/simulation/battle.h"

namespace game {
namespace {

using testing::ElementsAre;

core::DamageComponent Explosion(Fixed radius, core::FactionFilter faction = core::All,
                                core::Falloff falloff = core::Linear) {
  core::DamageComponent explosion;
  *explosion.mutable_sdamageradius() = ToStored(radius);
  explosion.set_faction(faction);
  explosion.set_falloff(falloff);
  return explosion;
}

/// An attacker, surrounded by an ally and two opponents.
struct Crowd {
  // With a body radius of 1, the ally at 3 begins 2 from the centre and the opponent at -4 begins
  // 3 from it. The flyer is 2 away on the ground plane, but more than 8 through the air.
  Battle battle{StoredEntity("unit", Health(100), Body(1)), StoredEntity("explosion")};
  Entity* attacker = battle.Place("unit", &battle.Attackers, {0, 0, 0});
  Entity* ally = battle.Place("unit", &battle.Attackers, {3, 0, 0});
  Entity* opponent = battle.Place("unit", &battle.Defenders, {-4, 0, 0});
  Entity* flyer = battle.Place("unit", &battle.Defenders, {0, 9, 3});

  std::vector<ImpactData> impacts;
  void OnImpact(IDamageDealer*, const ImpactData& impact) { impacts.push_back(impact); }

  // The default power of 64 divides evenly by the falloffs used here: at 2 of 4 it leaves 32, at 3
  // of 4 it leaves 16.
  Entity* Explode(const core::DamageComponent& settings, Entity* instigator, Fixed power = 64) {
    return battle.ActiveEntities.Spawn("explosion", [&](Entity* explosion) {
      DamageComponent* damage = SetUpExplosion(explosion, settings, instigator);
      damage->Power = power;
      damage->Impact.Add<&Crowd::OnImpact>(this);
    });
  }
  std::vector<Fixed> Wounds() const {
    std::vector<Fixed> wounds;
    // The order of this list is the order of the expected values in the tests.
    for (const Entity* unit : {attacker, ally, opponent, flyer}) wounds.push_back(100 - GetHealth(unit));
    return wounds;
  }
};

TEST(Explosions, HurtWhomTheyReach) {
  // Works on a copy of the settings. Ignoring the height lets the explosion reach the flyer, but a
  // linear falloff still uses the true distance, so no power is left up there.
  const auto onTheGround = [](core::DamageComponent explosion) {
    explosion.set_ignorey(true);
    return explosion;
  };
  struct Case {
    const char* what;
    core::DamageComponent explosion;
    std::vector<Fixed> wounds;  // of the attacker, ally, opponent and flyer
  };
  // The ally's collider is 2 from the centre, the opponent's 3.
  for (const auto& [what, explosion, wounds] : std::initializer_list<Case>{
           {"everybody but the attacker, less with the distance", Explosion(4), {0, 32, 16, 0}},
           {"the rim counts, but has no power left", Explosion(3), {0, Fixed(64) * (1 - Fixed(2) / 3), 0, 0}},
           {"everybody alike", Explosion(4, core::All, core::NoFalloff), {0, 64, 64, 0}},
           {"allies", Explosion(4, core::Friendly), {0, 32, 0, 0}},
           {"opponents", Explosion(4, core::Opponent), {0, 0, 16, 0}},
           {"opponents in the air as well", onTheGround(Explosion(4, core::Opponent, core::NoFalloff)), {0, 0, 64, 64}},
           {"those too far up lose nothing", onTheGround(Explosion(4, core::Opponent)), {0, 0, 16, 0}},
           {"without a radius nobody is hurt", Explosion(0, core::All, core::NoFalloff), {0, 0, 0, 0}},
       }) {
    // A new crowd for each case, since wounds would add up otherwise.
    Crowd crowd;
    crowd.Explode(explosion, crowd.attacker);
    crowd.battle.RunUntil(1);
    EXPECT_EQ(crowd.Wounds(), wounds) << what;
  }
}

TEST(Explosions, OfTheFrenziedHurtEverybody) {
  Crowd crowd;
  // The filter asks for opponents, but a frenzied instigator's explosion hurts the ally as well.
  // The instigator himself stays unhurt, and the flyer is out of reach.
  crowd.attacker->AddComponent<FrenziedComponent>(
      [](FrenziedComponent* frenzied) { *frenzied->MutableStored()->mutable_sduration() = Levels({5}); });
  crowd.Explode(Explosion(4, core::Opponent, core::NoFalloff), crowd.attacker);
  crowd.battle.RunUntil(1);
  EXPECT_THAT(crowd.Wounds(), ElementsAre(0, 64, 64, 0));
}

TEST(Explosions, ReportOnceAndEndInTheNextFrame) {
  Crowd crowd;
  // The ally now has two colliders but must be reported once. The power of 32 belongs to the
  // first, 2 from the centre; the second begins at 1 and would give 48.
  crowd.ally->AddComponent<SphereColliderComponent>([](auto* second) { second->SetRadius(2); });
  core::DamageComponent late = Explosion(4);
  *late.mutable_sdelay() = ToStored(Fixed::Half);
  Entity* explosion = crowd.Explode(late, crowd.attacker);

  // The delay of 0.5 counts from 0.25, so this stops right at the impact.
  crowd.battle.RunUntil(Fixed(0.75));
  ASSERT_EQ(crowd.impacts.size(), 1U);
  EXPECT_EQ(crowd.impacts[0].Time, Fixed(0.75));
  ASSERT_EQ(crowd.impacts[0].Targets.size(), 2U);  // in the order in which they joined
  EXPECT_EQ(crowd.impacts[0].Targets[0].Target, crowd.ally);
  EXPECT_EQ(crowd.impacts[0].Targets[0].Damage.Power, 32);
  EXPECT_EQ(crowd.impacts[0].Targets[1].Target, crowd.opponent);
  // The explosion outlives the frame of its impact, and must not strike again before it goes.
  EXPECT_TRUE(crowd.battle.ActiveEntities.Contains(explosion));

  crowd.battle.RunUntil(2);
  EXPECT_FALSE(crowd.battle.ActiveEntities.Contains(explosion));
  EXPECT_EQ(crowd.impacts.size(), 1U);
}

TEST(Explosions, WithoutAnInstigatorCountForThemselves) {
  Crowd crowd;
  // With no instigator there is nobody to spare, so the attacker in the centre is hurt too. The
  // faction set below decides who the opponents are: for the defenders, these are the attacker and
  // his ally.
  Entity* explosion = crowd.Explode(Explosion(4, core::Opponent, core::NoFalloff), nullptr);
  SetFaction(explosion, &crowd.battle.Defenders);
  crowd.battle.RunUntil(1);
  EXPECT_THAT(crowd.Wounds(), ElementsAre(64, 64, 0, 0));
}

}  // namespace
}  // namespace game
