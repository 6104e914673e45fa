#include "tests/server/server_fixture.h"

namespace game::server {
namespace {

using dtos::inventory::LoginRewarded;

class DailyRewardsTest : public ServerTest {
 protected:
  static constexpr auto DAY = 24h;

  static Kinds Claim(TestClient& client) {
    return client.Ask(msgtypes::ClaimLoginReward, dtos::inventory::ClaimLoginReward());
  }
  static std::string GetState(const TestClient& client) { return client.Last<LoginRewarded>().ShortDebugString(); }
};

TEST_F(DailyRewardsTest, GoesThroughTheCalendarAndRepeatsItsEnd) {
  TestClient& client = NewRankedPlayer();
  EXPECT_EQ(GetState(client), "rewarded: true");
  const Kinds currency = {msgtypes::WalletBalance, msgtypes::LoginReward};
  const Kinds key = {msgtypes::WalletBalance, msgtypes::Units, msgtypes::GachaReward, msgtypes::LoginReward};
  for (int day = 0; day < 8; ++day) {
    SCOPED_TRACE(day);
    EXPECT_EQ(Claim(client), day % 2 == 0 ? currency : key);
    EXPECT_EQ(GetState(client), fmt::format("counter: {0} nextClaimable: {0}", day + 1));
    if (day % 2 == 1) {
      EXPECT_EQ(client.Last<dtos::inventory::GachaReward>().keyid(), day == 1 ? "silver" : "iron");
    }
    ExpectUnchanged(client, msgtypes::ClaimLoginReward, dtos::inventory::ClaimLoginReward(), {msgtypes::LoginReward});
    Server.Step(day == 4 ? 3 * DAY : DAY);  // days without a login don't count
    Reconnect(client);
  }
  EXPECT_EQ(client.Last<dtos::inventory::WalletBalance>().hard_currency(), 5 + 3 * 2);
}

TEST_F(DailyRewardsTest, ArriveAtMidnight) {
  TestClient& client = NewRankedPlayer();
  Claim(client);
  const auto midnight = std::chrono::ceil<std::chrono::days>(Server.Now());
  Server.Step(midnight - Server.Now() - 2s);
  Reconnect(client);
  EXPECT_EQ(GetState(client), "counter: 1 nextClaimable: 1");
  client.Received.clear();
  Server.RunFor(5s);
  EXPECT_THAT(client.Received, ElementsAre(msgtypes::LoginReward, msgtypes::UnitOffer));
  EXPECT_EQ(GetState(client), "counter: 1 rewarded: true nextClaimable: 1");
  EXPECT_EQ(Claim(client).back(), msgtypes::LoginReward);
}

TEST_F(DailyRewardsTest, AKeyWaitsUntilThePlayerHasLeftTheFirstCampaign) {
  TestClient& client = NewPlayer();
  Edit(client, [](Account& account) { account.set_loginrewardsclaimed(3); });
  ExpectUnchanged(client, msgtypes::ClaimLoginReward, dtos::inventory::ClaimLoginReward(), {msgtypes::LoginReward});
}

}  // namespace
}  // namespace game::server
