#include <gmock/gmock.h>

#include "tests/client/battle/hud/played_siege.h"

namespace game {
namespace {

// The HUD, the inspection and the previews of engines and powers read the match while it is being simulated.
TEST(PlayedSiegeThreads, ASiegeIsPlayedOnTheScreenWhileTheModelThreadRuns) {
  PlayedSiege siege;
  siege.Client.Use()->Global<GameControllerOptions>().HasThread = true;
  siege.Enter();
  siege.Siege.PlayToTheEnd();
  EXPECT_TRUE(siege.IsConfirmed());
}

}  // namespace
}  // namespace game
