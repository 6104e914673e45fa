#include <gmock/gmock.h>

#include "tests/client/battle/hud/played_siege.h"

namespace game {

namespace {

using testing::Contains;

TEST(PlayedSiegeTest, TheFirstSiegeIsWonWithTouchesAlone) {
  PlayedSiege siege;
  siege.Enter();

  siege.Siege.PlayToTheEnd();

  EXPECT_TRUE(siege.IsConfirmed());
  EXPECT_THAT(siege.Events, Contains("Game-Ended-Win"));
}

TEST(HudPictures, Tour) {
  PlayedSiege siege({.Size = {1280, 720}});
  const auto shoot = [&](const std::string& name) { siege.Client.Use().TakePicture("hud_" + name); };
  siege.Load("start_2");
  siege.Player.Wait(0.6);
  shoot("loading");
  siege.Player.WaitUntilUsable("Understood");
  siege.Player.Wait(0.6);
  shoot("tip");
  siege.Siege.WaitForCards();
  siege.Player.Tap(siege.CardPoint("berserker"));
  siege.Player.Wait(0.6);
  shoot("inspection");
  for (int i = 0; i < 36; ++i) siege.Siege.PlayOneMove();
  shoot("fight");
  siege.Player.PressBack();
  siege.Player.Wait(0.6);
  shoot("pause");
}

}  // namespace

}  // namespace game
