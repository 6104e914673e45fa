#include <gmock/gmock.h>

#include "client/battle/scene/game_camera.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/screen.h"
#include "tests/client/developer/tester.h"

namespace game {
namespace {

TEST(BattleTools, EndWithTheBattleThatTheClientRestartsIn) {
  OnlineGame game;
  Tester tester(game, Draws::ForPictures);
  Screen& screen = tester.Client.Use()->GetScreen();
  screen.SetTargetFrameRate(30);
  screen.SetResolution({960, 540});
  tester.BeginSiege();
  tester.Siege.PlayOneMove();
  tester.ToggleMenu();
  int count = 0;
  for (const Owned<IDebugElement>& element : tester.Menu().Elements()) {
    const std::string name = element->ElementName();
    if (!name.ends_with("Off") && name != "Deployment time: On") continue;
    tester.Click(name);
    ++count;
  }
  EXPECT_GE(count, 8);
  tester.ToggleMenu();
  tester.Player().Wait(2);
  EXPECT_EQ(screen.TargetFrameRate(), 0);
  EXPECT_EQ(screen.Size(), PixelSize(1280, 720));
  tester.TakePicture("debug_all");

  tester.Press({"Render scaling: Auto", "Render scaling: 1", "UI On"});
  tester.Player().Wait(1);
  const Picture battle = tester.Client.Use().TakePicture("debug_without_interface");
  EXPECT_NE(battle.At(640, 360), (Color32{0, 0, 0, 255}));
  LoadBootScene();
  tester.Player().Wait(0.1);
  EXPECT_EQ(screen.TargetFrameRate(), 30);
  EXPECT_EQ(screen.Size(), PixelSize(960, 540));
  tester.ReachMenu();
  tester.BeginSiege();
}

TEST(BattleTools, FreeFlightGivesTheCameraBackToItsRig) {
  OnlineGame game;
  Tester tester(game);
  tester.BeginSiege();
  const Ref<Camera> camera = Camera::Main();
  const Vector3 before = camera->GetTransform().Position();
  tester.Press({"Free Flight Camera: Off"});
  tester.Player().Press(Vector2(200, 300));
  tester.Player().MoveTo(Vector2(200, 500));
  tester.Player().Wait(1);
  tester.Player().Release();
  const Vector3 flown = camera->GetTransform().Position();
  EXPECT_GT(glm::dot(flown - before, camera->GetTransform().Forward()), 5);
  tester.Player().Wait(1);
  EXPECT_EQ(camera->GetTransform().Position(), flown);

  tester.Press({"Free Flight Camera: On"});
  tester.Player().Wait(1);
  EXPECT_LT(glm::distance(camera->GetTransform().Position(), before), 0.01f);
  EXPECT_TRUE(camera->GetComponentInParents<GameCamera>()->IsEnabled());
}

TEST(BattleTools, ASiegeWithoutDeploymentTimeIsNotSubmitted) {
  OnlineGame game;
  Tester tester(game, Draws::ForPictures);
  tester.Press({"Deployment time: On"});
  tester.BeginSiege();
  tester.Press({"Deployment time: Off"});  // it stays a changed battle
  tester.Press({"Deployment time: On"});
  const int32_t gold = tester.Account().wallet().soft_currency();
  tester.FinishSiege();
  tester.Player().WaitFor("Result/Hint", 30);
  tester.Player().Wait(2);
  EXPECT_TRUE(tester.Player().Sees(OnScreen::Text("Victory!")));
  tester.TakePicture("debug_changed_siege");
  tester.Player().Tap(Vector2(640, 30));
  tester.Player().WaitFor("MainMenu", 30);
  EXPECT_EQ(tester.Account().wallet().soft_currency(), gold);
  EXPECT_EQ(tester.Account().progress_size(), 0);
}

}  // namespace
}  // namespace game
