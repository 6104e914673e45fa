#include "tests/client/menus/keys/smith.h"

namespace game {
namespace {

/// Somebody who has played for a while, and now meets each thing for the first time.
class ExplanationsTest : public testing::Test {
 protected:
  void Close() {
    user_.Tap(OnScreen::Text("Got it"));
    user_.Player().WaitUntilGone("explanation");
  }

  OnlineGame game_{1, Newcomers::AreGuided};
  Smith user_{game_};
};

TEST_F(ExplanationsTest, EachOpensOnce) {
  user_.Edit(Smith::Advance);
  for (const char* name : {"free_key", "event"}) {
    user_.Player().WaitFor("explanation");
    user_.TakePicture(std::string("explanation_") + name);
    Close();
  }
  for (const auto& [place, name] : {std::pair("MainMenu/Store", "store"), {"MainMenu/Versus", "versus"}}) {
    user_.Tap(place);
    user_.Player().WaitFor("explanation");
    user_.TakePicture(std::string("explanation_") + name);
    Close();
    user_.Player().PressBack();
    user_.Tap(place);
    user_.Player().Wait(1);
    EXPECT_FALSE(user_.Player().Sees("explanation")) << name;
    user_.Player().PressBack();
  }
  user_.Relaunch();
  user_.ReachMenu();
  user_.Tap("MainMenu/Store");
  user_.Player().Wait(1);
  EXPECT_FALSE(user_.Player().Sees("explanation"));
}

}  // namespace
}  // namespace game
