// How units of the game's own data go together.
#include <gmock/gmock.h>

#include <memory>
#include <set>
#include <string>

#include "server/referee.h"
#include "server/settings.h"
#include "simulation/abilities/effects_over_time.h"
#include "simulation/abilities/status_effects.h"
#include "simulation/combat/health_component.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/game_model.h"
#include "simulation/match/player_faction.h"
#include "simulation/math/stored_fixed.h"
#include "tests/balance/real_data.h"

namespace game {
namespace {

/// A battle of players without armies.
std::unique_ptr<GameModel> BuildBattle(const std::string& battleId, int32_t players) {
  dtos::validation::MatchRecord record;
  record.set_zozizdataid(battleId);
  for (int32_t i = 0; i < players; ++i) record.add_players()->set_playerid(std::to_string(i));
  return RealData().Build(record);
}

Entity* PlaceForFirstPlayer(GameModel* match, const char* id, const Fixed3& position) {
  return match->Scene()->Spawn(id, [&](Entity* unit) {
    SetPosition(unit, position);
    SetFaction(unit, match->GetPlayerFaction(0));
    SetRuntimeLevel(unit, 1);
  });
}

/// The seconds until a badly wounded crossbowman beside a healer is well again.
double Heal(const char* healer, bool hasLantern) {
  const std::unique_ptr<GameModel> match = BuildBattle("arena_twin_gates", 2);
  if (hasLantern) PlaceForFirstPlayer(match.get(), "lantern", {3, 0, -30});
  Entity* patient = PlaceForFirstPlayer(match.get(), "crossbowmen", {0, 0, -30});
  patient->AddComponent<StunnedComponent>([](StunnedComponent* stun) {  // so that it stays where it is
    *stun->MutableStored()->add_sduration() = ToStored(60);
  });
  patient->TryGetComponent<HealthComponent>()->SetHealth(60);
  PlaceForFirstPlayer(match.get(), healer, {-3, 0, -30});
  while (IsDamaged(patient) && match->CurrentTime() < 60) match->SimulateFrame();
  const double seconds = static_cast<double>(match->CurrentTime());
  while (match->CurrentTime() < 30) match->SimulateFrame();
  EXPECT_EQ(patient->HasComponent<RegenerationComponent>(), hasLantern) << "the light goes on healing";
  return seconds;
}

TEST(HealersTest, TreatTheWoundedInALanternsLightToo) {
  for (const char* healer : {"monks", "oracle"}) {
    SCOPED_TRACE(healer);
    const double alone = Heal(healer, false);
    EXPECT_LT(alone, 10);
    EXPECT_LE(Heal(healer, true), alone);
  }
}

TEST(LeapersTest, DontPushEachOtherAwayFromWhereTheyJump) {
  const std::unique_ptr<GameModel> match = BuildBattle("arena_twin_gates", 2);
  std::set<const Entity*> waiting;  // two squads behind a low wall of their own fortress
  for (const int32_t x : {10, 12}) {
    for (const int32_t z : {-24, -22, -20}) waiting.insert(PlaceForFirstPlayer(match.get(), "leapers", {x, 0, z}));
  }
  while (match->CurrentTime() < 10) {
    match->SimulateFrame();
    std::erase_if(waiting, IsJumping);
  }
  EXPECT_EQ(waiting.size(), 0);
}

TEST(AttackersTest, HaveHalfAMinuteForLastShotsAndPowersWhenTheirUnitsAreGone) {
  const std::unique_ptr<GameModel> siege = BuildBattle("embers_1", 1);
  while (!siege->GameResult() && siege->CurrentTime() < 60) siege->SimulateFrame();
  EXPECT_NEAR(static_cast<double>(siege->CurrentTime()), 30, 1);
}

TEST(ArenasTest, AWinOverAnEmptyFieldTakesLongEnoughToBePaid) {
  for (const core::Arena& arena : RealData().Data().campaigns.pvparenas()) {
    dtos::validation::MatchRecord record;
    record.set_zozizdataid(arena.sieges(0).uid());
    for (const char* id : {"attacker", "idler"}) {
      core::ZozizPlayer* player = record.add_players();
      player->set_playerid(id);
      player->mutable_army()->add_units()->set_id("raiders");
    }
    const std::unique_ptr<GameModel> match = RealData().Build(record);
    PlaceForFirstPlayer(match.get(), "command_post", {0, 0, -30});
    const core::MatchResult& result = match->SimulateToEnd({});
    EXPECT_GE(server::GetDuration(result, RealData().Data().game), server::ServerSettings().ShortestPaidMatch)
        << record.zozizdataid();
  }
}

TEST(HeroesTest, LearnAnotherPowerWithTheirFirstRank) {
  for (const Entity* hero : RealData().Blueprints()) {
    if (!IsHero(hero)) continue;
    EXPECT_NE(GetPower(hero, 0), GetPower(hero, 1)) << hero->UID();
  }
}

}  // namespace
}  // namespace game
