/*
 * Checks how a pylon shortens the cooldowns of the player who built it. The fixture makes a match
 * with one kind of pylon, and the tests compare the next deployment time and a sample cooldown of
 * 4 before, during and after its effect.
 */
#include "simulation/abilities/cooldown_modifiers.h"

#include <gmock/gmock.h>

#include "tests/simulation/match/duel.h"

namespace game {
namespace {

class PylonTest : public testing::Test {
 protected:
  // A pylon of level 2 takes a quarter off, and each one starts to work after 2 seconds.
  PylonTest() {
    core::SingularityPylonComponent pylon;
    *pylon.mutable_scooldownreduction() = Levels({Fixed(0.5), Fixed(0.25)});
    *pylon.mutable_sactivationtime() = Levels({Fixed(2)});
    *duel.Blueprints.add_sentities() = StoredEntity("pylon", Health(100), pylon);
    match = duel.Build();
    player = match->GetPlayerFaction(0);
  }
  Entity* Build(Faction* side, int32_t level) {
    return match->Scene()->Spawn("pylon", [&](Entity* entity) {
      SetRuntimeLevel(entity, level);
      SetFaction(entity, side);
    });
  }

  Duel duel;
  std::unique_ptr<GameModel> match;
  PlayerFaction* player;
};

TEST_F(PylonTest, ShortensCooldownsFromItsActivationUntilItFalls) {
  player->Deploy("king", {0, 0, -30});
  Entity* pylon = Build(player, 2);
  Play(match.get(), Fixed(1.875));
  EXPECT_EQ(player->NextUnitDeploymentTime(), 8);
  match->SimulateFrame();
  // At time 2, 6 of the 8 seconds are left. Three quarters of them are 4.5, which gives 6.5.
  EXPECT_EQ(player->NextUnitDeploymentTime(), Fixed(6.5));
  EXPECT_EQ(player->AddAllModifiers(4), 3);

  // The bonus stays with the player who built the pylon.
  SetFaction(pylon, match->GetPlayerFaction(1));
  Play(match.get(), Fixed(3.5));
  pylon->TryGetComponent<HealthComponent>()->Kill();
  // At 3.5, 3 seconds are left. Without the bonus they grow to 3 / 0.75 = 4, which gives 7.5.
  EXPECT_EQ(player->NextUnitDeploymentTime(), Fixed(7.5));
  EXPECT_EQ(player->AddAllModifiers(4), 4);
  // The bonus is already gone, so disposing of the pylon must not take it back twice.
  pylon->Dispose();
  EXPECT_EQ(player->NextUnitDeploymentTime(), Fixed(7.5));
}

TEST_F(PylonTest, TakesBackWhatItGaveAlsoWhenOnlyTheComponentGoes) {
  player->Deploy("king", {0, 0, -30});
  Entity* pylon = Build(player, 2);
  Play(match.get(), 2);
  pylon->DestroyComponent(pylon->TryGetComponent<SingularityPylonComponent>());
  EXPECT_EQ(player->NextUnitDeploymentTime(), 8);
}

TEST_F(PylonTest, HelpsNobodyWithoutAPlayer) {
  // Three pylons without effect: one of a side that is no player's, one of no side, and one that
  // falls before its activation.
  Build(match->FactionManager()->GetFaction(-1), 1);
  match->Scene()->Spawn("pylon", nullptr);
  Build(player, 1)->TryGetComponent<HealthComponent>()->Kill();
  Play(match.get(), 3);
  EXPECT_EQ(player->AddAllModifiers(4), 4);
}

}  // namespace
}  // namespace game
