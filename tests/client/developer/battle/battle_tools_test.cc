#include <gmock/gmock.h>

#include "client/app/siege_player.h"
#include "client/battle/runner/game_facade.h"
#include "client/battle/scene/game_camera.h"
#include "client/menus/results/unconfirmed_win.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/screen.h"
#include "simulation/match/game_model.h"
#include "simulation/match/player_faction.h"
#include "tests/client/menus/game_user.h"

namespace game {
namespace {

/// A player with the testers' menu.
class Tester : public GameUser {
 public:
  explicit Tester(OnlineGame& game, Draws drawing = Draws::Never) : GameUser(game, {.Drawing = drawing}) {
    ReachMenu();
    game.Server.Game().EditAccount(Data().PlayerID(), [](server::Account& account) {
      TakeDailyReward(account);
      account.add_tags("debug");
    });
    Relaunch();
    Client.Use()->Global<GameControllerOptions>().HasThread = false;
    ReachMenu();
  }
  ~Tester() override {
    EXPECT_THAT(Client.Use().TakeErrors(), testing::IsEmpty());
    Client.Quit();
  }

  void BeginSiege() {
    Tap("MainMenu/Campaign");
    SiegePlayer(*Client.Use(), Player()).WaitForCards();
  }
  void FinishSiege() { SiegePlayer(*Client.Use(), Player()).PlayToTheEnd(); }

  void ToggleMenu() { Player().PressKey(Key::BackQuote); }
  /// By the names that their buttons have at first.
  void Press(std::initializer_list<const char*> names) {
    ToggleMenu();
    for (const char* name : names) Tap(OnScreen::Text(name));
    ToggleMenu();
  }
};

TEST(BattleTools, EndWithTheBattleThatTheClientRestartsIn) {
  OnlineGame game;
  Tester tester(game, Draws::ForPictures);
  Screen& screen = tester.Client.Use()->GetScreen();
  screen.SetTargetFrameRate(30);
  screen.SetResolution({960, 540});
  tester.BeginSiege();
  SiegePlayer(*tester.Client.Use(), tester.Player()).PlayOneMove();
  tester.Press({"AI debug: Off", "Colliders Off", "Navigation debug: Off", "Deployment time: On",
                "Free Flight Camera: Off", "Show Fps Off", "Show Ping Off", "Show simulation data : Off"});
  tester.Player().Wait(2);
  EXPECT_EQ(screen.TargetFrameRate(), 0);
  EXPECT_EQ(screen.Size(), PixelSize(1280, 720));
  tester.TakePicture("debug_all");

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
  const server::Account before = tester.Account();
  tester.FinishSiege();
  tester.Player().WaitFor("Result/Hint", 30);
  tester.Player().Wait(2);
  EXPECT_TRUE(tester.Player().Sees(OnScreen::Text("Victory!")));
  tester.TakePicture("debug_changed_siege");
  tester.Player().Tap(Vector2(640, 30));
  tester.Player().WaitFor("MainMenu", 30);
  EXPECT_EQ(tester.Account().SerializeAsString(), before.SerializeAsString());
}

}  // namespace
}  // namespace game
