#include "tests/client/menus/keys/smith.h"

namespace game {
namespace {

/// Somebody who has finished the training, and now meets each thing for the first time.
class ExplanationsTest : public testing::Test {
 protected:
  void Win(int32_t campaign, int32_t sieges) {
    user_.Edit([&](server::Account& account) {
      server::DifficultyProgress* progress = account.add_progress();
      progress->set_campaign(campaign);
      progress->set_siegeswon(sieges);
      Smith::TakeDailyReward(account);
    });
  }
  void ExpectExplanation(const std::string& line, const std::string& name) {
    user_.Expect(line);
    user_.TakePicture("explanation_" + name);
    user_.Tap(OnScreen::Text("Got it"));
    user_.Player().WaitUntilGone(OnScreen::Text(line));
  }
  void Visit(const char* place) {
    user_.Tap(place);
    user_.Player().Wait(1);
  }
  void ExpectNone() {
    user_.Player().Wait(1);
    EXPECT_FALSE(user_.Player().Sees(OnScreen::Text("Got it")));
  }

  OnlineGame game_{1, Newcomers::AreGuided};
  Smith user_{game_};
};

TEST_F(ExplanationsTest, EachOpensOnce) {
  Win(0, 2);
  ExpectExplanation("Every few hours a key is ready that costs nothing.", "free_key");
  ExpectNone();
  Visit("MainMenu/Store");
  ExpectExplanation("The units on offer change every day.", "store");
  user_.Player().PressBack();
  Visit("MainMenu/Versus");
  ExpectExplanation("Each win raises your rating.", "versus");
  Win(1, 4);
  user_.Relaunch();
  ExpectExplanation("Events last a few days and have sieges of their own.", "event");

  user_.Relaunch();
  user_.ReachMenu();
  ExpectNone();
  for (const char* place : {"MainMenu/Store", "MainMenu/Versus"}) {
    Visit(place);
    ExpectNone();
    user_.Player().PressBack();
  }
}

TEST_F(ExplanationsTest, NobodyIsToldOfTheFreeKeyAfterOpeningOne) {
  Visit("MainMenu/FreeKey");
  user_.SkipReveal();
  Win(0, 2);
  ExpectNone();
}

}  // namespace
}  // namespace game
