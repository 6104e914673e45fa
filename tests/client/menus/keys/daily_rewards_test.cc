#include "tests/client/menus/keys/smith.h"

namespace game {
namespace {

constexpr double DAY = 24 * 3600;

class DailyRewardsTest : public testing::Test {
 protected:
  DailyRewardsTest() {
    smith_.Edit([](server::Account& account) {
      Smith::Advance(account);
      account.clear_lastloginrewardday();
    });
  }

  void Claim(int day) {
    const std::string name = "Day" + std::to_string(day);
    smith_.Tap(name + "/Claim");
    smith_.Player().WaitFor(name + "/Claimed");
  }
  double SecondsToMidnight() const {
    return DAY - static_cast<double>(ToEpochSeconds(game_.Server.Now()) % static_cast<int64_t>(DAY));
  }

  OnlineGame game_;
  Smith smith_{game_};
};

TEST_F(DailyRewardsTest, TheCalendarOpensByItselfEveryDay) {
  smith_.Player().WaitUntilUsable("Day1/Claim");
  smith_.Player().PressBack();
  smith_.Tap("MainMenu/Daily");
  for (int day = 1; day <= 8; ++day) {
    SCOPED_TRACE(day);
    const server::Account before = smith_.Account();
    Claim((day - 1) % 7 + 1);
    if (day == 2 || day == 5 || day == 7) smith_.SkipReveal();
    if (day == 3) smith_.TakePicture("daily_claimed");
    EXPECT_EQ(smith_.Account().loginrewardsclaimed(), day);
    EXPECT_NE(smith_.Account().wallet().SerializeAsString(), before.wallet().SerializeAsString());
    smith_.Player().WaitUntilGone("Result");
    smith_.Player().PressBack();
    smith_.Player().WaitUntilGone("Day1");
    smith_.Player().WaitUntilUsable("MainMenu/Daily");
    if (day == 4) {
      // The player stays in the game until midnight.
      smith_.Sleep(SecondsToMidnight() - 20);
      game_.RunFor(1);
      EXPECT_FALSE(smith_.Player().Sees("Day1"));
      game_.RunFor(30);
    } else {
      smith_.Sleep(DAY);
    }
  }
  smith_.TakePicture("daily_second_week");
}

TEST_F(DailyRewardsTest, ARewardThatWasLeftIsOfferedAgainTheNextDay) {
  smith_.Player().WaitUntilUsable("Day1/Claim");
  smith_.Player().PressBack();
  smith_.Player().WaitUntilGone("Day1");
  smith_.Sleep(DAY);
  smith_.Player().WaitUntilUsable("Day1/Claim");
  // It has been seen on the next day as well if it was open at midnight.
  smith_.Sleep(SecondsToMidnight() - 10);
  smith_.Client.Network->Wires.back()->Stall(server::Wire::CLIENT);
  game_.RunFor(SecondsToMidnight() + 1);
  smith_.Player().PressBack();
  smith_.Player().WaitUntilGone("Day1");
}

TEST_F(DailyRewardsTest, AClaimCountsOnceThoughTheLinkBreaksMeanwhile) {
  smith_.Player().WaitUntilUsable("Day1/Claim");
  smith_.Client.Network->Wires.back()->Stall(server::Wire::CLIENT);
  smith_.Tap("Day1/Claim");
  smith_.Player().WaitFor("Day1/Wait");
  smith_.Client.CutLinks();
  smith_.Player().WaitFor("Day1/Claimed");
  EXPECT_EQ(smith_.Account().loginrewardsclaimed(), 1);
}

TEST_F(DailyRewardsTest, ARewardThatWasClaimedOnAnotherDeviceIsGone) {
  smith_.Player().WaitUntilUsable("Day1/Claim");
  game_.Server.Game().EditAccount(smith_.Data().PlayerID(), [&](server::Account& account) {
    GameUser::TakeDailyReward(account);
    account.set_loginrewardsclaimed(1);
  });
  const std::string wallet = smith_.Account().wallet().SerializeAsString();
  Claim(1);
  EXPECT_FALSE(smith_.Player().Sees("Claim"));
  EXPECT_EQ(smith_.Account().wallet().SerializeAsString(), wallet);
}

}  // namespace
}  // namespace game
