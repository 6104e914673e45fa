// How units of the game's own data go together.
#include <gmock/gmock.h>

#include "simulation/abilities/status_effects.h"
#include "simulation/combat/health_component.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/game_model.h"
#include "simulation/match/player_faction.h"
#include "simulation/math/stored_fixed.h"
#include "tests/balance/real_data.h"

namespace game {
namespace {

/// The seconds until a badly wounded crossbowman beside a monk is well again.
double HealWithMonk(bool hasLantern) {
  dtos::validation::MatchRecord record;
  record.set_zozizdataid("arena_twin_gates");
  for (const char* id : {"a", "b"}) record.add_players()->set_playerid(id);
  const std::unique_ptr<GameModel> match = RealData().Build(record);
  const auto place = [&](const char* id, Fixed x) {
    return match->Scene()->Spawn(id, [&](Entity* unit) {
      SetPosition(unit, {x, 0, -30});
      SetFaction(unit, match->GetPlayerFaction(0));
      SetRuntimeLevel(unit, 1);
    });
  };
  if (hasLantern) place("lantern", 3);
  Entity* patient = place("crossbowmen", 0);
  patient->AddComponent<StunnedComponent>([](StunnedComponent* stun) {  // so that it stays where it is
    *stun->MutableStored()->add_sduration() = ToStored(60);
  });
  patient->TryGetComponent<HealthComponent>()->SetHealth(60);
  place("monks", -3);
  while (IsDamaged(patient) && match->CurrentTime() < 60) match->SimulateFrame();
  return static_cast<double>(match->CurrentTime());
}

TEST(HealersTest, TreatTheWoundedInALanternsLightToo) {
  const double alone = HealWithMonk(false);
  EXPECT_LT(alone, 10);
  EXPECT_LE(HealWithMonk(true), alone);
}

TEST(HeroesTest, LearnAnotherPowerWithTheirFirstRank) {
  for (const Entity* hero : RealData().Blueprints()) {
    if (!IsHero(hero)) continue;
    EXPECT_NE(GetPower(hero, 0), GetPower(hero, 1)) << hero->UID();
  }
}

}  // namespace
}  // namespace game
