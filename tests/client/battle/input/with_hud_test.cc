#include "client/battle/input/world_marker.h"
#include "engine/graphics/camera.h"
#include "tests/client/battle/hud/played_siege.h"

namespace game {

namespace {

Vector2 SeenAt(Vector3 world) { return Camera::Main()->WorldToScreenPoint(world, true); }

TEST(Inspection, TellsWhatIsTappedUntilTheMatchStarts) {
  PlayedSiege game({.Drawing = Draws::ForPictures});
  game.Enter("start_2");
  game.Player.Tap(SeenAt({0, 3, 4}));
  game.Player.WaitFor(OnScreen::Text("Gate"), 1);
  game.Player.Wait(0.5);
  game.Client.Use().TakePicture("inspect_gate");

  game.Player.Tap(SeenAt({16, 1.5f, -2}));
  game.Player.WaitFor(OnScreen::Text("Rock"), 1);
  EXPECT_FALSE(game.Player.Sees(OnScreen::Text("Gate")));
  game.Player.Tap(SeenAt({0, 0, -18}));
  EXPECT_FALSE(game.Player.Sees(OnScreen::Text("Rock")));

  game.Player.Tap(SeenAt({6, 2.5f, -4}));
  game.Player.WaitFor(OnScreen::Text("Wall"), 1);
  game.Hud().StartGame();
  EXPECT_FALSE(game.Player.Sees(OnScreen::Text("Wall")));
  game.Player.Tap(SeenAt({6, 2.5f, -4}));
  game.Player.Wait(0.3);
  EXPECT_FALSE(game.Player.Sees(OnScreen::Text("Wall")));
}

TEST(AimHelp, ShowsUntilTheNewEngineIsAimedAndAPauseEndsTheAim) {
  PlayedSiege game({.Drawing = Draws::ForPictures});
  game.Enter("start_2");
  game.Deploy("bombard");
  const OnScreen hint = OnScreen::Text("Drag to aim");
  game.Player.Wait(1.5);
  EXPECT_FALSE(game.Player.Sees(hint));
  game.Player.WaitFor(hint, 2);
  game.Player.Wait(0.5);
  game.Client.Use().TakePicture("aim_help");

  game.Player.Press(SeenAt({0, 0, -15}));
  game.Player.MoveTo(SeenAt({0, 0, -10}));
  EXPECT_FALSE(game.Player.Sees(hint));
  game.Player.Tap("Pause");
  game.Player.WaitUntil("the match is paused", [&] { return game.Game().Paused(); });
  game.Player.Wait(0.1);
  EXPECT_TRUE(std::holds_alternative<core::StopAimCommand>(game.Commands.back()));
  game.Commands.clear();
  game.Player.MoveTo(SeenAt({9, 0, -10}));
  game.Player.Release();
  EXPECT_THAT(game.Commands, testing::IsEmpty());
}

TEST(PositionDeployValidator, InsistsOnTheMarkedPlaceForItsCardOnly) {
  PlayedSiege game;
  game.Enter();
  const Ref<SceneObject> lesson = game.Client.Use().Spawn("aiming/deploy_here.yaml", &game.Hud().Owner());
  game.Deploy("leapers", 0.8f);
  EXPECT_THAT(game.TakeCommands(), testing::EndsWith("PC"));

  lesson->GetComponent<WorldMarker>()->SetWorldPosition({1, 0, -26});
  game.Deploy("leapers");
  ASSERT_TRUE(std::holds_alternative<core::DeployCommand>(game.Commands.back()));
  EXPECT_EQ(ToFixed(std::get<core::DeployCommand>(game.Commands.back()).sposition()), Fixed3(1, 0, -26));

  game.WaitForRecharge();
  game.TakeCommands();
  game.Deploy("raiders", 0.8f);
  EXPECT_THAT(game.TakeCommands(), testing::EndsWith("PD"));
}

}  // namespace

}  // namespace game
