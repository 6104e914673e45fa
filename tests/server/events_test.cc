#include "tests/server/server_fixture.h"

namespace game::server {
namespace {

using dtos::inventory::EventProgress;
using dtos::inventory::PlayReward;

/// In the small game, "fair" runs for a day from the second morning on, and again every 11 days.
class EventsTest : public ServerTest {
 protected:
  static constexpr auto FAIR_START = 24h;
  static constexpr auto FAIR_END = 48h;

  TestClient& NewEventPlayer() {
    TestClient& client = NewPlayer();
    Edit(client, [](Account& account) {
      account.add_progress()->set_siegeswon(2);
      *account.add_progress() = FromYaml<DifficultyProgress>("{campaign: 1, siegesWon: 1}");
    });
    return client;
  }

  /// Waits until that long after the test's begin. The player is back online for the last seconds.
  void WaitUntil(TestClient& client, UtcTime::duration time) {
    Server.Step(start_ + time - 3s - Server.Now());
    Reconnect(client);
    client.Received.clear();
    Server.RunUntil([&] { return Server.Now() >= start_ + time + 1s; });
  }

  /// For each event its run, and for each difficulty the state, the next siege and the highest one won.
  static std::string Describe(const TestClient& client) {
    const auto progress = client.Last<EventProgress>();
    std::string text;
    for (const auto& event : progress.ongoingevents()) {
      text += event.instanceid() + ":";
      const auto& difficulties = event.unlockedcampaigns(0).difficulties();
      for (int32_t i = 0; i < std::ssize(difficulties); ++i) {
        const auto& each = difficulties.at(i);
        text += fmt::format(" {} {}/{}", DifficultyState_Name(each.state()), each.zoziz(), each.highestplayedzoziz());
      }
    }
    return text;
  }

  static dtos::inventory::ResetEvent Reset(const std::string& siege) {
    dtos::inventory::ResetEvent reset;
    reset.set_zozizid(siege);
    return reset;
  }

 private:
  const UtcTime start_ = Server.Now();
};

TEST_F(EventsTest, RunFromTheirStartToTheirEndAndBeginAfresh) {
  TestClient& client = NewEventPlayer();
  EXPECT_EQ(Describe(client), "");
  WaitUntil(client, FAIR_START);
  EXPECT_THAT(client.Received, ElementsAre(msgtypes::EventProgress));
  EXPECT_EQ(Describe(client), "fair_1: PLAYABLE 0/-1 LOCKED 0/-1");
  EXPECT_EQ(client.Last<EventProgress>().ongoingevents(0).timeout(), 24 * 60 * 60);

  const auto first = PlaySiege(Server.Data(), client, "fair_1");
  EXPECT_THAT(client.Ask(msgtypes::ValidateGame, first),
              ElementsAre(msgtypes::GameValidated, msgtypes::EventProgress, msgtypes::WalletBalance, msgtypes::Units,
                          msgtypes::Forges, msgtypes::ProgressKeys, msgtypes::PlayReward));
  EXPECT_EQ(client.Last<PlayReward>().softcurrency(), 40);
  EXPECT_EQ(Describe(client), "fair_1: PLAYABLE 1/0 LOCKED 0/-1");
  client.Ask(msgtypes::ResetEvent, Reset("fair_1"));
  EXPECT_EQ(Describe(client), "fair_1: PLAYABLE 0/0 LOCKED 0/-1");
  WinSiege(client, "fair_1", 2);
  EXPECT_EQ(client.Last<PlayReward>().softcurrency(), 4);
  WinSiege(client, "fair_2");
  EXPECT_EQ(Describe(client), "fair_1: UNPLAYABLE 0/1 PLAYABLE 0/-1");

  // What is finished stays finished.
  ExpectUnchanged(client, msgtypes::ResetEvent, Reset("fair_1"), {msgtypes::EventProgress});
  const Kinds nothing = {msgtypes::GameValidated, msgtypes::EventProgress, msgtypes::PlayReward};
  ExpectUnchanged(client, msgtypes::ValidateGame, PlaySiege(Server.Data(), client, "fair_1", 3), nothing);

  // The event ends during a battle.
  WaitUntil(client, FAIR_END - 1min);
  const auto last = PlaySiege(Server.Data(), client, "fair_hard");
  WaitUntil(client, FAIR_END);
  EXPECT_EQ(Describe(client), "hunt_1: PLAYABLE 0/-1");
  const auto tooLate = PlaySiege(Server.Data(), client, "fair_hard", 2);
  WaitUntil(client, FAIR_END + 9min);
  client.Ask(msgtypes::ValidateGame, last);
  EXPECT_EQ(client.Last<PlayReward>().softcurrency(), 40);
  WaitUntil(client, FAIR_END + 10min);
  ExpectUnchanged(client, msgtypes::ValidateGame, tooLate, nothing);
  EXPECT_EQ(ProtoUtils::ToJson(client.Last<PlayReward>()), R"({"replay":true})");

  WaitUntil(client, FAIR_START + 11 * 24h);
  EXPECT_EQ(Describe(client), "fair_2: PLAYABLE 0/-1 LOCKED 0/-1");
  ExpectUnchanged(client, msgtypes::ValidateGame, first, {msgtypes::GameValidated, msgtypes::PlayReward});
  WinSiege(client, "fair_1", 4);
  EXPECT_EQ(client.Last<PlayReward>().softcurrency(), 40);
  EXPECT_EQ(AccountOf(client).events_size(), 1);
}

TEST_F(EventsTest, RefuseWhatIsNotOpen) {
  TestClient& beginner = NewPlayer();
  TestClient& client = NewEventPlayer();
  const auto expectRefused = [&](TestClient& player, const std::string& siege, const std::string& text) {
    ExpectRefused(player, msgtypes::ValidateGame, PlaySiege(Server.Data(), player, siege), text);
    Reconnect(player);
    ExpectRefused(player, msgtypes::ResetEvent, Reset(siege), text);
    Reconnect(player);
  };
  expectRefused(client, "fair_1", "hasn't started");
  WaitUntil(client, FAIR_START);
  Reconnect(beginner);
  expectRefused(beginner, "fair_1", "hasn't unlocked");
  EXPECT_EQ(Describe(beginner), "fair_1: LOCKED 0/-1 LOCKED 0/-1");

  // Such a win can be honest: it may be left over from an earlier run.
  for (const std::string siege : {"fair_2", "fair_hard"}) {
    ExpectUnchanged(client, msgtypes::ValidateGame, PlaySiege(Server.Data(), client, siege),
                    {msgtypes::GameValidated, msgtypes::EventProgress, msgtypes::PlayReward});
    EXPECT_EQ(ProtoUtils::ToJson(client.Last<PlayReward>()), R"({"replay":true})");
  }
  ExpectUnchanged(client, msgtypes::ResetEvent, Reset("fair_hard"), {msgtypes::EventProgress});
}

TEST_F(EventsTest, OpenWithTheirCampaign) {
  Server.Step(FAIR_START);
  TestClient& client = NewPlayer();
  Edit(client, [](Account& account) { account.add_progress()->set_siegeswon(2); });
  WinSiege(client, "third");
  EXPECT_EQ(Describe(client), "fair_1: PLAYABLE 0/-1 LOCKED 0/-1");
}

}  // namespace
}  // namespace game::server
