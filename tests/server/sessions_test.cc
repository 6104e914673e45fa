/*
 * Drives the server through a simulated network and clock to check how sessions begin, end and
 * survive trouble: login, content delivery, repeated requests, failed storage, broken links and
 * maintenance. Most tests take a client from the scenario, change the account or the server behind
 * its back, and then compare the message kinds that come back with the stored account. A client
 * keeps its token and its request ids across reconnects, and the repeat tests rely on that to send
 * the same request again. Content tests build a server directly, without the scenario and its
 * check for logged errors.
 */
#include "protocol/campaign_progress.h"
#include "schemas/content_manifest.pb.h"
#include "schemas/protocol/analytics.pb.h"
#include "schemas/protocol/debug.pb.h"
#include "tests/server/server_fixture.h"
#include "tests/temporary_folder.h"

namespace game::server {
namespace {

using SessionsTest = ServerTest;
using dtos::listener::DisconnectPlayer;

// A function and not a message, so that nothing is parsed during static initialization and each
// use gets its own copy.
const auto LEVEL_UP_TOTEM = [] { return FromYaml<dtos::inventory::UnitLevelUp>("unit_id: totem"); };

TEST_F(SessionsTest, GivesANewPlayerAllThatTheClientWaitsFor) {
  TestClient& client = Connect();
  // ElementsAre also fixes the order, so a message that is added, dropped or moved in the login
  // sequence fails here.
  EXPECT_THAT(client.LogIn("grim wolf"),
              ElementsAre(msgtypes::LoggedIn, msgtypes::ClientData, msgtypes::WalletBalance, msgtypes::Units,
                          msgtypes::Armies, msgtypes::Forges, msgtypes::ProgressKeys, msgtypes::LoginReward,
                          msgtypes::CampaignProgress, msgtypes::EventProgress, msgtypes::LeaguePlayerData,
                          msgtypes::InAppPurchases, msgtypes::UnitOffer, msgtypes::AllianceInfo,
                          msgtypes::AlliancePlayerInvites, msgtypes::AllianceSentInvites, msgtypes::AllianceCommsMsgs));
  EXPECT_EQ(client.Last<dtos::account::LoggedIn>().username(), "grim wolf");
  EXPECT_EQ(client.Last<dtos::account::Registered>().player(), client.PlayerId);
  EXPECT_EQ(client.Last<dtos::account::ClientData>().data().at("OnGoingCampaign"), "{}");
  EXPECT_EQ(client.Last<dtos::inventory::WalletBalance>().soft_currency(), 100);
  EXPECT_EQ(client.AsPlayer().army().units_size(), 3);
  EXPECT_EQ(client.GetUnit("knight").level(), 1);
  EXPECT_EQ(client.Last<dtos::league::Player>().arena(), 1);
  // Compared as text, so the entry for campaign 1 must be present although it has no state, and a
  // field too many fails as well.
  const auto progress = FromYaml<dtos::inventory::CampaignProgress>(
      "unlockedCampaigns: {Difficulties: {0: {state: PLAYABLE, highestPlayedZoziz: -1}, 1: {highestPlayedZoziz: -1}}}");
  EXPECT_EQ(client.Last<dtos::inventory::CampaignProgress>().DebugString(), progress.DebugString());
}

TEST(ContentTest, TheRealContentCanStartAPlayer) {
  TestServer server(ReadGameDataSources(SourceFolder() / "content"));
  TestClient client([&](const auto& isDone) { return server.RunUntil(isDone); });
  client.Connect(server.Connect());
  client.LogIn();
  const auto progress = client.Last<dtos::inventory::CampaignProgress>();
  EXPECT_EQ(GetHighestUnlockedCampaignId(progress), 0);
  const std::string first = server.Data().Data().campaigns.pvecampaigns(0).difficulties(0).sieges(0).gamedata().uid();
  client.Ask(msgtypes::ValidateGame, PlaySiege(server.Data(), client, first, 1, false));
  EXPECT_TRUE(client.Last<dtos::validation::GameValidated>().clientandserverresultsequal());
}

// Each case spoils one thing in a fresh copy of the small game. The constructor itself must throw,
// with a text that points to the broken part, so such a server never gets as far as a login.
TEST(ContentTest, RefusesToStartOnDataThatLeavesPlayersStuck) {
  const std::pair<const char*, void (*)(GameData&)> cases[] = {
      {"must start with id 0", [](GameData& data) { data.campaigns.mutable_pvecampaigns(0)->set_id(7); }},
      {"pvpArenas", [](GameData& data) { data.campaigns.mutable_pvparenas(1)->clear_sieges(); }},
      {"seasonHours", [](GameData& data) { data.economy.clear_leagues(); }},
      {"one must be complete",
       [](GameData& data) { data.economy.mutable_newaccount()->mutable_armies()->DeleteSubrange(0, 1); }},
      {"follow the rules",
       [](GameData& data) {
         data.economy.mutable_newaccount()->mutable_armies(1)->mutable_slots(1)->set_unitid("witch");
       }},
  };
  for (const auto& [text, change] : cases) {
    GameData data = SmallGame();
    change(data);
    EXPECT_THAT([&] { TestServer server(data); }, testing::ThrowsMessage<std::runtime_error>(HasSubstr(text)));
  }
}

// Each file is fetched under the folder that the login names and compared with the source in
// content and size. Then one file changes, and after a restart just its checksum and the version
// may differ.
TEST_F(SessionsTest, ServesTheManifestAndChangesOnlyWhatChanged) {
  const auto getManifest = [&] {
    // Every call logs in a new player, because the asset root and the version come with the login
    // and the version changes after the restart.
    const auto login = NewPlayer().Last<dtos::account::LoggedIn>();
    const std::string folder = login.assetsroot() + login.configurationversion() + "/";
    MasterConfiguration manifest;
    ProtoUtils::Parse(Server.Get(folder + "master.config").value(), &manifest);
    // The version goes into the same map as the checksums, so that one comparison covers both. The
    // map is sorted, which gives the order "keys.config", "version" below.
    std::map<std::string, std::string> checksums = {{"version", login.configurationversion()}};
    for (const MasterConfigurationItem& item : manifest.items()) {
      EXPECT_EQ(Server.Get(folder + item.url()), Server.Files.at(item.name()));
      EXPECT_EQ(item.size(), Server.Files.at(item.name()).size());
      checksums[item.name()] = item.checksum();
    }
    return checksums;
  };
  const auto before = getManifest();
  Server.Files["keys.config"] += "more";
  Server.Restart();
  std::vector<std::string> changed;
  for (const auto& [name, checksum] : getManifest()) {
    if (before.at(name) != checksum) changed.push_back(name);
  }
  EXPECT_THAT(changed, ElementsAre("keys.config", "version"));
}

// The files are empty because the choice depends on their names: of five, two remain.
TEST(ContentFilesTest, LeaveOutWhatOnlyTheServerReads) {
  const TemporaryFolder folder;
  for (const char* name : {"economy.config", "game.config", "documents.d", "localization.csv", "master.config"}) {
    folder.Write(name, "");
  }
  EXPECT_THAT(ReadContentFiles(folder.Path()),
              ElementsAre(testing::Key("game.config"), testing::Key("localization.csv")));
}

TEST_F(SessionsTest, RefusesUnknownTokensAndBannedPlayers) {
  TestClient& stranger = Connect();
  stranger.Token = "guessed";
  EXPECT_THAT(stranger.LogIn(), ElementsAre(msgtypes::LoginFailed));
  EXPECT_TRUE(stranger.IsAcknowledged());
  EXPECT_EQ(stranger.Last<dtos::account::LoginFailed>().reason(), dtos::account::LoginFailed::AUTHTOKEN_REVOKED);

  TestClient& banned = NewPlayer();
  // Edit reconnects after the change, so the failed login checked next is the one that meets the
  // tag.
  Edit(banned, [](Account& account) { account.add_tags("banned"); });
  EXPECT_EQ(banned.Last<dtos::account::LoginFailed>().reason(), dtos::account::LoginFailed::PLAYERBANNED);
  EXPECT_THAT(banned.Ask(msgtypes::UnitLevelUp, LEVEL_UP_TOTEM()), IsEmpty());
  EXPECT_FALSE(banned.IsConnected());
}

TEST_F(SessionsTest, ALoginElsewhereEndsTheOlderSession) {
  TestClient& first = NewPlayer();
  TestClient& second = Connect();
  second.Token = first.Token;
  second.LogIn();
  // Gives the server time to deliver the reason to the first client and then close its connection.
  Server.RunFor(1s);
  EXPECT_EQ(first.Last<DisconnectPlayer>().reason(), dtos::listener::DUPLICATE_PLAYER);
  EXPECT_FALSE(first.IsConnected());
  // The end of the old session mustn't take the new one with it.
  EXPECT_TRUE(testing::Value(WinSiege(second, "first"), testing::Contains(msgtypes::PlayReward)));
}

// What counts is the age of the connection, not of the login: the late link is opened first but
// sends its login last, with the same token. It must be closed without an answer and leave the
// newer session alone.
TEST_F(SessionsTest, ALateLoginOverALinkThatTheDeviceHasGivenUpIsDropped) {
  TestClient& late = Connect();
  // Lets the server take up this connection before the player's, which makes it the older one.
  Server.Step();
  TestClient& player = NewPlayer();
  late.Token = player.Token;
  late.Send(msgtypes::Login, FromYaml<dtos::account::Login>("authToken: " + player.Token));
  Server.RunFor(1s);
  EXPECT_FALSE(late.IsConnected());
  EXPECT_THAT(late.Received, IsEmpty());
  EXPECT_TRUE(player.IsConnected());
  EXPECT_FALSE(player.Has(msgtypes::DisconnectPlayer));
}

TEST_F(SessionsTest, WhoIsWaitingDoesntNoticeThatTheSystemsClockIsSet) {
  // The clock jumps forward and then back while a player waits. Each round needs a new player, and
  // the earlier one has been matched by then, so the wait can end only with a bot.
  for (const auto leap : {1h, -2h}) {
    TestClient& client = NewRankedPlayer();
    EnterQueue(client);
    Server.Leap(leap);
    client.Await(msgtypes::PvPMatchData);
    EXPECT_TRUE(client.Last<dtos::matchmake::PvPMatchData>().bots());
  }
}

TEST_F(SessionsTest, AnswersPingsAndAnalyticsAndRefusesWhatItDoesntServe) {
  TestClient& client = NewPlayer();
  client.Send(msgtypes::Ping, FromYaml<dtos::listener::Ping>("id: 7"));
  client.Await(msgtypes::Pong);
  EXPECT_EQ(client.Last<dtos::listener::Pong>().id(), 7);
  // A ping gets its pong but no acknowledgement, unlike the refused requests below.
  EXPECT_FALSE(client.IsAcknowledged());

  EXPECT_THAT(client.Ask(msgtypes::SendAnalyticsEvent, FromYaml<dtos::analytics::Events>(R"(events: {name: "a\nb"})")),
              IsEmpty());
  // YAML turns the \n in the name into a real line break, and the log must show it escaped again,
  // so that a client can't start a log line of its own.
  EXPECT_THAT(Server.LogLines.back().second, HasSubstr(client.PlayerId + R"( {"name":"a\nb"})"));

  ExpectRefused(client, msgtypes::Units, dtos::inventory::Units(), "doesn't serve Units");
  // No message type has this value, so the refusal names the number.
  ExpectRefused(client, static_cast<msgtypes::MsgType>(65535), dtos::listener::Ping(), "doesn't serve 65535");
  EXPECT_TRUE(client.IsAcknowledged());
}

TEST_F(SessionsTest, ARequestThatComesAgainGetsItsAnswersAndIsNotCarriedOut) {
  // In the second case the ids wrap around. In the third, one connection uses up more than half of them.
  for (const auto& [firstId, idsUsed] : {std::pair(0, 0), {65532, 0}, {0, 40'000}}) {
    TestClient& client = Connect();
    client.NextId = static_cast<uint16_t>(firstId);
    client.LogIn();
    Give(client, "totem", 5);
    for (; client.NextId < idsUsed; client.NextId += 10'000) {
      client.Ask(msgtypes::SupportTagsRequest, dtos::account::StartSupportTagsRequest());
    }
    const Kinds answers = client.Ask(msgtypes::UnitLevelUp, LEVEL_UP_TOTEM());
    EXPECT_THAT(answers, ElementsAre(msgtypes::WalletBalance, msgtypes::Units));
    Reconnect(client);
    // With a restart between two logins, the answers can't come from memory or from the old
    // session, so they must have been stored.
    Server.Restart();
    Reconnect(client);
    Kinds repeated = client.AskAgain();
    EXPECT_GT(repeated.size(), answers.size());  // the present state follows
    // Cuts off the state that follows, to compare just the repeated answers.
    repeated.resize(answers.size());
    EXPECT_EQ(repeated, answers);
    // Level 2 is one level-up. Had the repeat been carried out, the level would be higher.
    EXPECT_EQ(FindUnit(AccountOf(client), "totem")->level(), 2);
  }
}

// Ids start over when the app does, so the second run of each pair sends the same id and body as
// the first. It must still raise the level, because a new login with a reused id lies between
// them.
TEST_F(SessionsTest, TheSameIdAndBodyAreANewRequestAfterTheAppRestarts) {
  TestClient& client = NewPlayer();
  Give(client, "totem", 5);
  // The request is queued after the login, or before it, or is lost once.
  for (const auto& [loginId, requestId, isLost] : {std::tuple(0, 1, false), std::tuple(1, 0, false), {0, 1, true}}) {
    for (int run = 0; run < 2; ++run) {
      // Goes past Edit, whose own reconnect would add a login to the sequence under test.
      Server.Game().EditAccount(client.PlayerId, [](Account& account) { AddCurrency(account, {.Gold = 7}); });
      client.NextId = static_cast<uint16_t>(loginId);
      Reconnect(client);
      const int32_t level = client.GetUnit("totem").level();
      // In the lost case, the extra login takes id 2, so it collides with neither the first login
      // nor the request, which then arrives on a later connection under its earlier id.
      client.NextId = 2;
      if (isLost) Reconnect(client);
      client.NextId = static_cast<uint16_t>(requestId);
      client.Ask(msgtypes::UnitLevelUp, LEVEL_UP_TOTEM());
      EXPECT_EQ(FindUnit(AccountOf(client), "totem")->level(), level + 1) << loginId << requestId << isLost;
    }
  }
}

TEST_F(SessionsTest, AcknowledgesNothingThatItCouldntStore) {
  TestClient& client = NewPlayer();
  // From here every update of an account fails in the database, so the siege can't be stored and
  // the client must hear nothing at all.
  Server.Game().Db().Execute("CREATE TRIGGER full BEFORE UPDATE ON accounts BEGIN SELECT RAISE(FAIL, 'full'); END");
  EXPECT_THAT(WinSiege(client, "first"), IsEmpty());
  EXPECT_FALSE(client.IsAcknowledged());

  Server.Game().Db().Execute("DROP TRIGGER full");
  Reconnect(client);
  client.AskAgain();
  // The 100 that a new player starts with plus one reward of 30. A reward kept from the failed try
  // would make it 160.
  EXPECT_EQ(AccountOf(client).wallet().soft_currency(), 130);
}

TEST_F(SessionsTest, AnswersQuestionsWithoutWriting) {
  TestClient& client = NewPlayer();
  // This time the writes to the tokens table fail. A question and a level-up that can't be paid
  // must still be answered, as neither changes anything. The siege at the end does, and its
  // silence proves that the trigger works.
  Server.Game().Db().Execute("CREATE TRIGGER full BEFORE UPDATE ON tokens BEGIN SELECT RAISE(FAIL, 'full'); END");
  EXPECT_THAT(client.Ask(msgtypes::SupportTagsRequest, dtos::account::StartSupportTagsRequest()),
              ElementsAre(msgtypes::SupportTagsCompiled));
  const auto unaffordable = FromYaml<dtos::inventory::UnitLevelUp>("unit_id: knight");
  EXPECT_THAT(client.Ask(msgtypes::UnitLevelUp, unaffordable), ElementsAre(msgtypes::WalletBalance, msgtypes::Units));
  EXPECT_THAT(WinSiege(client, "first"), IsEmpty());
}

/// Returns the time at the end.
UtcTime RunRewardStreamOverBadLinks(uint64_t seed) {
  Scenario scenario(seed);
  TestClient& client = scenario.NewPlayer();
  // Set after the first login, so that the player exists before the links go bad.
  scenario.Server.Network().Faults = {.MaxDelay = 400ms, .SplitsWrites = true, .StallChance = 0.1, .CutChance = 0.2};
  for (RewardStream stream; stream.Done() < RewardStream::LENGTH;) {
    stream.SendNext(scenario.Server.Data(), client);
    client.AwaitAck();
    // Without an acknowledgement the client can't know whether the request was carried out. It
    // logs in until a login gets through, checks the state it was shown, and only then repeats the
    // request, which may be lost again.
    while (!client.IsAcknowledged()) {
      do {
        scenario.Reconnect(client);
      } while (!client.IsAcknowledged());
      stream.CheckLogin(client);
      client.AskAgain();
    }
    stream.CheckAcknowledged(client);
  }
  return scenario.Server.Now();
}

TEST(BadLinksTest, EveryRequestIsCarriedOutOnceAndARunRepeats) {
  std::set<UtcTime> ends;
  for (const uint64_t seed : {1u, 2u, 3u, 1u}) {
    SCOPED_TRACE(seed);
    ends.insert(RunRewardStreamOverBadLinks(seed));
  }
  // Four runs but three end times: the second run with seed 1 must end at the same moment as the
  // first, while different seeds must differ.
  EXPECT_EQ(ends.size(), 3);
}

TEST_F(SessionsTest, AnnouncesMaintenanceAndThenKeepsEverybodyOut) {
  using dtos::account::Notification;
  // The client just listens for 40 minutes, so the idle timeout must be longer than that. It is
  // set before the restart so that the new server starts with it.
  Server.Settings.Limits.IdleTimeout = 2h;
  Server.Restart();
  const std::string routingUrl = fmt::format("{}/{}.json?r=1", TestServer::ROUTING_HOST, TestServer::ACCESS_TOKEN);
  TestClient& client = NewRankedPlayer();
  std::vector<std::pair<int64_t, int>> notices;
  const UtcTime start = Server.Now() + 40min;
  client.OnMessage = [&](const NetworkMessage& message) {
    if (message.msgType != msgtypes::Notification) return;
    // Rounded to minutes, since time moves in steps of 5 seconds and a notice may come slightly
    // after its mark.
    notices.emplace_back(std::chrono::round<std::chrono::minutes>(start - Server.Now()).count(),
                         message.As<Notification>().type());
  };
  Server.Game().ScheduleMaintenance(start);
  while (Server.Now() < start - 1min) Server.Step(5s);
  // Scheduled 40 minutes ahead, the first notice goes out at once and uses the next larger step,
  // 60. The others follow at their own marks.
  EXPECT_THAT(notices, ElementsAre(std::pair(40, Notification::NOTIFICATION_MAINTENANCE_60_MIN),
                                   std::pair(30, Notification::NOTIFICATION_MAINTENANCE_30_MIN),
                                   std::pair(15, Notification::NOTIFICATION_MAINTENANCE_15_MIN),
                                   std::pair(5, Notification::NOTIFICATION_MAINTENANCE_5_MIN)));
  // Who logs in during the last minutes is told at once, with the step that was announced last.
  EXPECT_EQ(NewPlayer().Last<Notification>().type(), Notification::NOTIFICATION_MAINTENANCE_5_MIN);
  EnterQueue(client);
  EXPECT_FALSE(client.Last<dtos::matchmake::PvPMatchmakeResult>().wait());
  EXPECT_EQ(Server.Get(routingUrl),
            fmt::format(R"({{"rules":[{{"gameModelVersion":"{}","id":"local","url":"game.test","version":["*"]}}]}})",
                        GAME_MODEL_VERSION));

  // Waiting carries the clock past the start. From then on the routing file reports maintenance,
  // and a login gets nothing but the disconnect.
  client.Await(msgtypes::DisconnectPlayer);
  EXPECT_EQ(client.Last<DisconnectPlayer>().reason(), dtos::listener::MAINTENANCE);
  EXPECT_THAT(Server.Get(routingUrl).value(), HasSubstr(R"("maintenance":{"ends":"unknown"})"));
  EXPECT_THAT(Reconnect(client), ElementsAre(msgtypes::DisconnectPlayer));
}

}  // namespace
}  // namespace game::server
