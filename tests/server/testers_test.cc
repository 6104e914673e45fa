// What players with the tag "debug" can do, and nobody else.
#include <limits>

#include "protocol/countdowns.h"
#include "schemas/protocol/debug.pb.h"
#include "tests/server/server_fixture.h"

namespace game::server {
namespace {

using namespace dtos::inventory;
// Adding either end of the range to a stored number of the same sign would overflow 32 bits, so
// both show whether sums are held at their limits.
constexpr int32_t HUGE_NUMBER = std::numeric_limits<int32_t>::max();
constexpr int32_t LOWEST_NUMBER = std::numeric_limits<int32_t>::min();

class TestersTest : public ServerTest {
 protected:
  // The tag goes into the stored account, which is where the server looks for it when a cheat
  // arrives.
  TestClient& NewTester() {
    TestClient& client = NewPlayer();
    Edit(client, [](Account& account) { account.add_tags("debug"); });
    return client;
  }
};

// Builds a message with one field set, in a single expression. The setter's type tells the
// compiler which message to make, and its other fields stay unset.
template <class Body>
Body With(void (Body::*set)(int32_t), int32_t value) {
  Body body;
  (body.*set)(value);
  return body;
}

using Cheats = std::vector<std::pair<msgtypes::MsgType, std::shared_ptr<google::protobuf::Message>>>;

/// Each kind of cheat, with that number if it takes one.
Cheats AllCheats(int32_t number) {
  // The number means something else to each cheat: levels, gold, a campaign, minutes or seconds.
  // The tests run this one list, so a cheat that is missing here escapes both the check for the
  // tag and the one for extreme numbers.
  Cheats cheats;
  // The template parameter keeps the concrete type until the shared pointer is made. After that
  // only the base class is known, which is enough to send it.
  const auto add = [&]<class Body>(msgtypes::MsgType type, Body body) {
    cheats.emplace_back(type, std::make_shared<Body>(std::move(body)));
  };
  add(msgtypes::DebugUnitsGive, DebugUnitsGive());
  add(msgtypes::DebugUnitsLevelUp, With(&DebugUnitsLevelUp::set_levels, number));
  add(msgtypes::DebugUnitsAddExp, DebugUnitsAddExp());
  add(msgtypes::DebugSoftCurrencyGive, With(&DebugSoftCurrencyGive::set_amount, number));
  add(msgtypes::DebugHardCurrencyGive, DebugHardCurrencyGive());
  add(msgtypes::DebugForceLoginRewardOnNextLogin, With(&DebugForceLoginReward::set_counter, number));
  add(msgtypes::DebugCampaignsUnlock, DebugCampaignsUnlock());
  add(msgtypes::DebugAdvanceToCampaign, With(&DebugAdvanceToCampaign::set_campaingid, number));
  DebugBypassProgress bypass;
  bypass.set_enable(true);
  add(msgtypes::DebugBypassProgress, bypass);
  DebugEndCurrentEvent end = With(&DebugEndCurrentEvent::set_delayminutes, number);
  end.set_startnext(true);
  add(msgtypes::DebugEndCurrentEvent, end);
  add(msgtypes::DebugEloGive, With(&dtos::league::DebugEloGive::set_elodelta, number));
  add(msgtypes::DebugRenewUnitOffer, With(&DebugRenewUnitOffer::set_delayinseconds, number));
  return cheats;
}

// The number 1 is harmless, so the refusal can only come from the absent tag.
TEST_F(TestersTest, OnlyTheAccountsTagAllowsCheats) {
  TestClient& client = NewRankedPlayer();
  for (const auto& [type, body] : AllCheats(1)) ExpectRefused(client, type, *body, "no tester");
  // Moved events concern the whole server and not one account, so a refused wish must not have
  // left a row behind.
  EXPECT_EQ(Server.Disk().Query("SELECT * FROM moved_events").size(), 0u);
}

TEST_F(TestersTest, ExtremeNumbersStopAtTheLimits) {
  for (const int32_t number : {HUGE_NUMBER, LOWEST_NUMBER, -1}) {
    TestClient& client = NewTester();
    // The second round starts from what the first one left. A balance that already stands at the
    // upper limit gets the huge number once more, which an unchecked sum wouldn't survive.
    for (int i = 0; i < 2; ++i) {
      for (const auto& [type, body] : AllCheats(number)) {
        client.Ask(type, *body);
        EXPECT_FALSE(client.Has(msgtypes::ServiceError)) << ToText(type) << " with " << number;
      }
    }
    const Account account = AccountOf(client);
    EXPECT_THAT(account.wallet().soft_currency(), testing::AnyOf(0, 99 - 1, HUGE_NUMBER));
    // Only the huge number raises the rating, up to its cap. The negative ones must leave it at
    // zero and not below.
    EXPECT_EQ(account.rating(), number == HUGE_NUMBER ? 100'000 : 0);
    for (const Unit& unit : account.units()) {
      EXPECT_TRUE(unit.xp() >= 2000 && unit.level() >= 0 && unit.level() <= 21) << unit.DebugString();
    }
    // The day after, everything still works.
    Server.Step(24h);
    // The day passes in a single step, and the new login then has to cope with whatever extreme
    // values were stored.
    Reconnect(client);
    EXPECT_EQ(client.Ask(msgtypes::ClaimLoginReward, ClaimLoginReward()).back(), msgtypes::LoginReward);
  }
}

// Each cheat is followed by a look at the client's last message, not at the database, so the
// server must send the new state without being asked for it.
TEST_F(TestersTest, CheatsAnswerWithTheNewState) {
  TestClient& client = NewTester();
  EXPECT_THAT(client.Ask(msgtypes::DebugUnitsGive, DebugUnitsGive()), ElementsAre(msgtypes::Units));
  EXPECT_EQ(client.GetUnit("mortar").level(), 1);
  // The step is relative: level 1 and two more make 3.
  client.Ask(msgtypes::DebugUnitsLevelUp, With(&DebugUnitsLevelUp::set_levels, 2));
  EXPECT_EQ(client.GetUnit("mortar").level(), 3);
  // No amount is set here, so the server has to choose one itself.
  client.Ask(msgtypes::DebugSoftCurrencyGive, DebugSoftCurrencyGive());
  EXPECT_GT(client.Last<WalletBalance>().soft_currency(), 1000);

  client.Ask(msgtypes::DebugEloGive, With(&dtos::league::DebugEloGive::set_elodelta, 600));
  EXPECT_EQ(client.Last<dtos::league::Player>().elo(), 600);
  EXPECT_EQ(client.Last<dtos::league::Player>().arena(), 2);

  // The counter shows only at the next login, hence the reconnect before the checks.
  client.Ask(msgtypes::DebugForceLoginRewardOnNextLogin, With(&DebugForceLoginReward::set_counter, 6));
  Reconnect(client);
  EXPECT_EQ(client.Last<LoginRewarded>().counter(), 6);
  EXPECT_TRUE(client.Last<LoginRewarded>().rewarded());
}

TEST_F(TestersTest, OpeningCampaignsTakesNoProgressAway) {
  TestClient& client = NewTester();
  WinSiege(client, "first");
  // Returns the progress that the client knows after the wish, whether or not the wish changed
  // anything.
  const auto advance = [&](int32_t campaign) {
    client.Ask(msgtypes::DebugAdvanceToCampaign, With(&DebugAdvanceToCampaign::set_campaingid, campaign));
    return client.Last<CampaignProgress>();
  };
  EXPECT_EQ(advance(0).unlockedcampaigns_size(), 1);
  EXPECT_EQ(advance(1).unlockedcampaigns_size(), 2);
  // The siege won at the start must still count after the second campaign was opened.
  EXPECT_EQ(client.Last<CampaignProgress>().unlockedcampaigns(0).difficulties().at(0).zoziz(), 1);
  client.Ask(msgtypes::DebugCampaignsUnlock, DebugCampaignsUnlock());
  EXPECT_EQ(client.Last<CampaignProgress>().unlockedcampaigns_size(), 3);
  // Advancing to a campaign that is already behind the player doesn't close the later ones, and a
  // number without a campaign, such as 77, changes nothing.
  EXPECT_EQ(advance(1).unlockedcampaigns_size(), 3);
  EXPECT_EQ(advance(77).unlockedcampaigns_size(), 3);
}

TEST_F(TestersTest, SiegesOutOfTurnPayAsRepeatsWhileTheTagLasts) {
  TestClient& client = NewTester();
  const auto bypass = [&](bool isOn) {
    DebugBypassProgress wish;
    wish.set_enable(isOn);
    client.Ask(msgtypes::DebugBypassProgress, wish);
  };
  // The siege "first" isn't won yet, so this one is out of turn and needs the bypass to be
  // accepted.
  const auto second = PlaySiege(Server.Data(), client, "second");
  bypass(true);
  // Kept as text to compare the whole progress at once: the siege played out of turn must pay
  // without moving any part of it.
  const auto progress = client.Last<CampaignProgress>().DebugString();
  EXPECT_EQ(client.Ask(msgtypes::ValidateGame, second).back(), msgtypes::PlayReward);
  // The pay of a repeat is 10, while the first regular win below brings 30.
  EXPECT_EQ(client.Last<PlayReward>().softcurrency(), 10);
  EXPECT_EQ(client.Last<CampaignProgress>().DebugString(), progress);
  // The very same result is sent again. It is answered as a replay, so resending a win can't earn
  // twice.
  client.Ask(msgtypes::ValidateGame, second);
  EXPECT_TRUE(client.Last<PlayReward>().replay()) << "The same win was paid twice";

  // The next siege counts as ever.
  WinSiege(client, "first");
  EXPECT_EQ(client.Last<PlayReward>().softcurrency(), 30);
  EXPECT_EQ(client.Last<CampaignProgress>().unlockedcampaigns(0).difficulties().at(0).zoziz(), 1);
  // This one is out of turn too, but it is a new win, and so no replay. That flag marks a result
  // sent twice, not a siege paid as a repeat.
  WinSiege(client, "fourth");
  EXPECT_FALSE(client.Last<PlayReward>().replay());

  // The bypass is still switched on here. Without the tag it must have no effect, and below, the
  // tag without the bypass must not be enough either.
  Edit(client, [](Account& account) { account.clear_tags(); });
  ExpectRefused(client, msgtypes::ValidateGame, PlaySiege(Server.Data(), client, "fourth", 2), "hasn't unlocked");
  Edit(client, [](Account& account) { account.add_tags("debug"); });
  bypass(false);
  ExpectRefused(client, msgtypes::ValidateGame, PlaySiege(Server.Data(), client, "fourth", 2), "hasn't unlocked");
}

TEST_F(TestersTest, EventsEndAndStartEarlyForEverybodyAlsoAfterARestart) {
  TestClient& client = NewTester();
  TestClient& other = NewPlayer();
  // The delay is always five minutes, and the times in the rest of the test are counted from that.
  const auto end = [&](bool startsNext) {
    DebugEndCurrentEvent wish;
    wish.set_startnext(startsNext);
    wish.set_delayminutes(5);
    client.Ask(msgtypes::DebugEndCurrentEvent, wish);
  };
  const auto running = [](const TestClient& each) {
    std::vector<std::string> ids;
    const auto progress = each.Last<dtos::inventory::EventProgress>();
    for (const auto& event : progress.ongoingevents()) {
      ids.push_back(event.instanceid());
    }
    return ids;
  };
  end(true);
  // The wish came from the tester, but the checks look at the other player, who has no tag: the
  // change is for the whole server.
  EXPECT_THAT(running(other), IsEmpty());
  Server.Step(5min - 2s);
  Reconnect(client);
  Reconnect(other);
  EXPECT_THAT(running(other), IsEmpty());
  // Two seconds were missing, so three cross the mark, and the event must reach the client over
  // its open link.
  Server.RunFor(3s);
  EXPECT_THAT(running(other), ElementsAre("fair_1"));
  end(true);
  Server.RunFor(1s);
  // While an event runs, the delay is what it has left: five minutes are 300 seconds, give or take
  // the one that has just passed.
  EXPECT_NEAR(other.Last<dtos::inventory::EventProgress>().ongoingevents(0).timeout(), 300, 1);
  // A restart keeps only the database, so the next event can start on time only if the moved times
  // were stored.
  Server.Restart();
  Server.Step(5min);
  Reconnect(client);
  EXPECT_THAT(running(client), ElementsAre("hunt_1"));
}

TEST_F(TestersTest, UnitOffersEndEarly) {
  TestClient& client = NewTester();
  const auto renew = [&](int32_t delay) {
    client.Ask(msgtypes::DebugRenewUnitOffer, With(&DebugRenewUnitOffer::set_delayinseconds, delay));
    return client.Last<dtos::store::UnitOffer>();
  };
  // An empty offer to begin with proves that the units seen after the next wish come from the
  // renewal.
  Edit(client, [](Account& account) { account.mutable_unitoffer()->clear_unitslisting(); });
  EXPECT_EQ(client.Last<dtos::store::UnitOffer>().unitslisting_size(), 0);
  EXPECT_GT(renew(0).unitslisting_size(), 0);
  EXPECT_EQ(renew(300).secondsremaining(), 300);
  Server.Step(298s);
  Reconnect(client);
  // Forgets the messages of the login, so that the list below holds only what the server sends on
  // its own.
  client.Received.clear();
  // 298 seconds have passed and four more cross the end at 300. Exactly one new offer must arrive,
  // and its longer time tells it from the shortened one.
  Server.RunFor(4s);
  EXPECT_THAT(client.Received, ElementsAre(msgtypes::UnitOffer));
  EXPECT_GT(client.Last<dtos::store::UnitOffer>().secondsremaining(), 300);
}

TEST_F(TestersTest, ACheatedMatchAgainstAPersonIsNeitherRatedNorPaid) {
  for (const GameCommand& command : {GameCommand(core::DebugWinCommand()), GameCommand(core::DebugDrawCommand())}) {
    std::vector<TestClient*> players = {&NewRankedPlayer(), &NewRankedPlayer()};
    // Only the first player is a tester, yet the cheat must cost both sides the rating and the
    // pay.
    Edit(*players[0], [](Account& account) { account.add_tags("debug"); });
    std::vector<Duelist> duel = StartMatch(players);
    Command(duel[0], command);
    for (Duelist& duelist : duel) {
      // Read before the result is sent, since that is the moment when a match would pay.
      const int32_t gold = AccountOf(duelist.Main).wallet().soft_currency();
      const Kinds answers = duelist.Main.Ask(msgtypes::ValidateGame, PlayOut(duelist));
      // The usual answer still comes, only with a change of zero, so the client isn't left waiting
      // for it.
      EXPECT_THAT(answers, testing::Contains(msgtypes::LeaguePlayerEloChanged));
      EXPECT_EQ(duelist.Main.Last<dtos::league::PlayerEloChanged>().delta(), 0);
      EXPECT_EQ(AccountOf(duelist.Main).rating(), 100);
      EXPECT_EQ(AccountOf(duelist.Main).wallet().soft_currency(), gold);
    }
  }
}

TEST_F(TestersTest, TheServersKeyMakesATesterForOneLogin) {
  // Logs in over a new link with the given key and tells whether the stored account has the tag
  // afterwards.
  const auto logIn = [&](TestClient& client, const std::string& key) {
    client.Connect(Server.Connect());
    dtos::account::Login login;
    login.set_authtoken(client.Token);
    login.set_testerkey(key);
    client.Ask(msgtypes::Login, login);
    return HasTag(AccountOf(client), "debug");
  };
  const std::string key = TestServer::TESTER_KEY;
  TestClient& player = NewPlayer();
  EXPECT_FALSE(logIn(player, "guess"));
  // The second login shows that the key works again on an account that already has the tag from
  // it.
  EXPECT_TRUE(logIn(player, key) && logIn(player, key));
  EXPECT_THAT(player.Last<dtos::account::LoggedIn>().tags(), testing::Contains("debug"));
  // The tag that came with the key goes at the next login without it.
  EXPECT_FALSE(logIn(player, ""));
  // The operator's own choice stays.
  Edit(player, [](Account& account) { account.add_tags("debug"); });
  // A tag that was set by hand must survive both a login with the key and the one after it, so the
  // server has to tell the two origins apart.
  EXPECT_TRUE(logIn(player, key) && logIn(player, ""));

  // Beyond the loopback address, a server has no key.
  Edit(player, [](Account& account) { account.clear_tags(); });
  Server.Settings.TesterKey = "";
  Server.Restart();
  EXPECT_FALSE(logIn(player, key) || logIn(player, ""));
}

}  // namespace
}  // namespace game::server
