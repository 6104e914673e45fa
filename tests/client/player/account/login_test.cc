#include <gmock/gmock.h>

#include <algorithm>
#include <string>
#include <vector>

#include "client/flow/flow_layer.h"
#include "client/platform/analytics_service.h"
#include "client/platform/current_device.h"
#include "client/player/account/main_connection_flow_behavior.h"
#include "client/player/data/player_data_service.h"
#include "protocol/message_kinds.h"
#include "schemas/protocol/account.pb.h"
#include "server/inventory.h"
#include "tests/client/online_client.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

class LoginTest : public testing::Test, public Object {
 protected:
  OnlineClient& AddDevice(const TestApp::Setup& setup = {}, AssetFiles assets = {}) {
    return Game.AddClient({.Drawing = Draws::Never, .Setup = setup}, assets);
  }
  static LocalPlayerData& DataOf(OnlineClient& client) { return client.Get<PlayerDataService>().Data(); }

  /// Starts to log in, with a flow whose events go to `Events`.
  FlowLayer& StartFlow(OnlineClient& client) {
    FlowLayer& layer = client.Use().StartFlow(
        "test: {Start: {on: {Main-Start: Watch}}, Watch: {do: [MainConnectionFlowBehavior], closedFromOutside: true}}");
    layer.GetEventChannel()->EventFired.Subscribe(this, [this](const std::string& name, const EventData& data) {
      std::string& event = Events.emplace_back(name);
      if (data->Has("ServerError")) event += fmt::format(" {}", data->Get(SERVER_ERROR_PARAMETER).Tag);
      if (data->Has("DisconnectReason")) event += " " + ToText(data->Get(DISCONNECT_REASON_PARAMETER));
      if (data->Has("TOKEN")) OfferedToken = data->Get(TOKEN_PARAMETER);
    });
    client.BeginLogIn();
    return layer;
  }
  std::vector<std::string> EventsWithin(double seconds) {
    Game.RunFor(seconds);
    return std::exchange(Events, {});
  }

  ptrdiff_t CountRegistrations() const {
    return std::ranges::count_if(Game.Server.LogLines, [](auto& line) { return line.second.ends_with("registered"); });
  }

  OnlineGame Game;
  std::vector<std::string> Events;
  std::string OfferedToken;
};

TEST_F(LoginTest, RegistersOnceAndReturnsToTheSameAccount) {
  OnlineClient& client = AddDevice([](AppOptions& options) { options.Device.Facts.Name = "No UTF-8: \xFF"; });
  OnlineClient& other = AddDevice();
  ASSERT_TRUE(client.LogIn() && other.LogIn());
  const std::string id = DataOf(client).PlayerID();
  EXPECT_NE(id, DataOf(other).PlayerID());

  client.Kill();
  client.Start();
  ASSERT_TRUE(client.LogIn());
  EXPECT_EQ(DataOf(client).PlayerID(), id);
  EXPECT_EQ(DataOf(client).UserName, Game.Server.GetAccount(id).name());

  // The relay's host must not be taken for another game server, which would have another account.
  client.CutLinks();
  NetworkManagerService& network = client.Get<NetworkManagerService>();
  ASSERT_TRUE(Game.RunUntil([&] { return network.Connection().State() == ConnectionState::eConnecting; }));
  network.MultiplayerConnection().Connect("relay.test", server::TestServer::RELAY_PORT);
  ASSERT_TRUE(Game.RunUntil([&] { return client.IsReady(); }));
  EXPECT_EQ(DataOf(client).PlayerID(), id);
  EXPECT_EQ(CountRegistrations(), 2);
}

TEST_F(LoginTest, DoesNotRegisterWhileTheStoredAccountCannotBeRead) {
  OnlineClient& client = AddDevice();
  ASSERT_TRUE(client.LogIn());
  const std::string token = DataOf(client).AuthToken();
  client.Quit();
  for (const std::filesystem::path& file : ListFiles(client.DeviceFolder())) {
    if (ReadFile(file).find(token) == std::string::npos) continue;
    std::filesystem::remove(file);
    std::filesystem::create_directory(file);
  }
  client.Start();
  StartFlow(client);
  EXPECT_THAT(EventsWithin(1), ElementsAre("Main-ServerError cat_storage"));
  EXPECT_THAT(client.Use().TakeErrors(), Contains(HasSubstr("no new one is registered")));
  EXPECT_EQ(CountRegistrations(), 1);
}

TEST_F(LoginTest, ARegistrationThatWasNotAskedForReplacesNoAccount) {
  OnlineClient& client = AddDevice();
  ASSERT_TRUE(client.LogIn());
  const std::string token = DataOf(client).AuthToken();
  dtos::account::Registered registered;
  registered.set_authid("other");
  ServerConnection().Publish(msgtypes::Registered, registered);
  EXPECT_EQ(DataOf(client).AuthToken(), token);
}

TEST_F(LoginTest, TheAnswerToAMistypedCodeIsNotTakenForThatOfThePlatformAccount) {
  OnlineClient& client = AddDevice([](AppOptions& options) { options.Device.Facts.Platform = Platform::Android; });
  ASSERT_TRUE(client.LogIn());

  // Both requests wait for the connection, the code first.
  ServerConnection().Disconnect("test", true);
  dtos::account::ConnectToExistingGame mistyped;
  mistyped.set_devicelinktoken("AAAAAAAA");
  ServerConnection().SendMsg(msgtypes::ConnectToExistingGame, mistyped);
  CurrentDevice().StandIns().GameServices.Works = true;
  CurrentDevice().GameServices().Connect();
  Game.RunFor(5);
  EXPECT_EQ(DataOf(client).NativeAccountID(), "test-account");
}

TEST_F(LoginTest, SurvivesACutOrACrashAtEveryStep) {
  Game.Server.Network().Faults = {.MinDelay = server::TestServer::STEP, .SplitsWrites = true};
  int lostAnswers = 0;
  for (const bool crashes : {false, true}) {
    bool wasDone = false;
    for (int steps = 0; !wasDone; ++steps) {
      SCOPED_TRACE(fmt::format("crashes: {}, after {} steps", crashes, steps));
      ASSERT_LT(steps, 100);
      OnlineClient& client = AddDevice();
      client.BeginLogIn();
      // A request that ran twice would be refused or counted twice.
      ServerConnection().Subscribe(msgtypes::ChangeNameFailed, this, [](IncomingMessage) { ADD_FAILURE(); });
      dtos::account::Name name;
      name.set_name("Renamed");
      if (!crashes) ServerConnection().SendMsg(msgtypes::ChangeName, name);
      for (int i = 0; i < steps; ++i) Game.Step();
      wasDone = client.IsReady() && (crashes || DataOf(client).UserName == "Renamed");
      const std::string token = DataOf(client).AuthToken();
      const bool isAnswerLost = !crashes && !token.empty() && DataOf(client).UserName != "Renamed" &&
                                Game.Server.GetAccount(DataOf(client).PlayerID()).name() == "Renamed";
      lostAnswers += isAnswerLost;

      client.CutLinks();
      if (crashes) {
        client.Kill();
        client.Start();
        client.BeginLogIn();
      }
      Game.RunFor(4);
      ASSERT_TRUE(client.IsReady());
      EXPECT_TRUE(token.empty() || token == DataOf(client).AuthToken());
      EXPECT_EQ(Game.Server.GetAccount(DataOf(client).PlayerID()).timesnamechanged(), crashes ? 0 : 1);
      client.Quit();
    }
  }
  EXPECT_GT(lostAnswers, 0);
  EXPECT_THAT(Game.Server.LogLines, testing::Each(testing::Pair(LogType::Log, testing::_)));
}

TEST_F(LoginTest, TheFlowLearnsWhyTheRoutingTurnsTheClientAwayAndARetryWorks) {
  const struct {
    std::string Rule;
    const char* Event;
  } cases[] = {
      {R"("version": ["2"])", "Main-ServerError cat_gameupdate"},
      {R"("version": ["1"], "gameModelVersion": "other")", "Main-ServerError cat_gamemodelversionmismatch"},
      {fmt::format(R"("version": ["1"], "gameModelVersion": "{}", "maintenance": {{"ends": "9"}})", GAME_MODEL_VERSION),
       "Main-ServerError cat_maint"},
  };
  for (const auto& each : cases) {
    OnlineClient& client = AddDevice([](AppOptions& options) { options.Device.Application.Version = "1.4.2"; });
    client.Network->EditAnswer = [&](auto&, auto& body) { body = R"({"rules": [{)" + each.Rule + "}]}"; };
    StartFlow(client);
    EXPECT_THAT(EventsWithin(10), ElementsAre(each.Event));
    client.Network->EditAnswer = nullptr;
    client.Get<NetworkManagerService>().Retry();
    EXPECT_TRUE(Game.RunUntil([&] { return client.IsReady(); }));
    client.Quit();
  }
}

TEST_F(LoginTest, TheFlowWaitsForEveryService) {
  struct SlowService final : Object, IInitializationService {
    bool IsInitialized() const override { return IsDone; }
    bool IsDone = false;
  };
  OnlineClient& client = AddDevice(
      [](AppOptions& options) { options.Factories.Add<SlowService>([] { return MakeOwned<SlowService>(); }); });
  StartFlow(client);
  EXPECT_THAT(EventsWithin(2), IsEmpty());
  EXPECT_THAT(client.LogLines,
              Contains(testing::ContainsRegex("Waiting for initialization of .*SlowService")).Times(1));
  client.Get<SlowService>().IsDone = true;
  EXPECT_THAT(EventsWithin(1), ElementsAre("Main-Loaded"));
}

TEST_F(LoginTest, TheFlowLearnsOfALossOnlyWhileThePlayerWaitsOutsideAMatch) {
  OnlineClient& client = AddDevice();
  client.Network->IsOffline = true;
  FlowLayer& layer = StartFlow(client);
  EXPECT_THAT(EventsWithin(5), IsEmpty());
  client.Network->IsOffline = false;
  EXPECT_THAT(EventsWithin(5), ElementsAre("Main-Loaded"));

  client.CutLinks();
  client.Get<AnalyticsService>().SendEvent("test");
  EXPECT_THAT(EventsWithin(5), IsEmpty());
  const auto loseRequest = [&] {
    client.CutLinks();
    ServerConnection().SendMsg(msgtypes::StartDeviceLink, dtos::account::StartDeviceLink());
  };
  loseRequest();
  EXPECT_THAT(EventsWithin(5), ElementsAre("Main-Disconnected"));

  Game.Server.Network().Faults.MinDelay = std::chrono::seconds(1);
  loseRequest();
  for (int attempt = 0; attempt < 3; ++attempt) {  // links that break before the login is back
    const size_t links = client.Network->Wires.size();
    ASSERT_TRUE(Game.RunUntil([&] { return client.Network->Wires.size() > links; }));
    Game.Step();
    client.CutLinks();
  }
  Game.Server.Network().Faults = {};
  EXPECT_THAT(EventsWithin(5), ElementsAre("Main-Disconnected"));

  for (const char* id : {"Game", "pvpConnection"}) layer.GetDataChannel()->Set(DataKey<bool>{id}, true);
  loseRequest();
  EXPECT_THAT(EventsWithin(1), IsEmpty());
  layer.GetDataChannel()->Unset("Game");
  EXPECT_THAT(EventsWithin(1), ElementsAre("Main-Disconnected"));
}

TEST_F(LoginTest, TheFlowLearnsWhyTheServerEndsTheSession) {
  using Cause = std::function<void(OnlineClient&)>;
  const std::pair<Cause, const char*> cases[] = {
      {[&](OnlineClient& client) {
         Game.Server.Game().EditAccount(DataOf(client).PlayerID(), [](server::Account& account) {
           account.add_tags(std::string(server::BANNED_TAG));
         });
         client.CutLinks();
       },
       "Main-ServerError cat_banned"},
      {[&](OnlineClient& client) {
         DataOf(client).SetAuthToken("unknown");
         client.CutLinks();
       },
       "Main-ServerError cat_accountunknown"},
      {[&](OnlineClient&) {
         dtos::account::LoginFailed failure;
         failure.set_reason(dtos::account::LoginFailed::TOOOLDGAME);
         ServerConnection().Publish(msgtypes::LoginFailed, failure);
       },
       "Main-ServerError cat_gameupdate"},
      {[&](OnlineClient&) { ServerConnection().SendMsg(msgtypes::ServiceTimer, dtos::account::Name()); },
       "Main-ServerError cat_servererror"},
      {[&](OnlineClient&) { ServerConnection().Publish(msgtypes::NewGameConfig, dtos::account::NewGameConfig()); },
       "Main-ServerError cat_configupdate"},
      {[&](OnlineClient&) {
         Game.Server.Files["new.csv"] = "Key";
         Game.Server.Restart();
       },
       "Main-ServerError cat_configupdate"},
      {[&](OnlineClient& client) {
         OnlineClient& other = AddDevice();
         other.Quit();
         std::filesystem::copy(
             client.DeviceFolder(), other.DeviceFolder(),
             std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
         other.Start();
         EXPECT_TRUE(other.LogIn());
         other.Quit();
       },
       "LoggedInElsewhere DUPLICATE_PLAYER"},
      {[&](OnlineClient&) { Game.Server.Game().ScheduleMaintenance(Game.Server.Now()); },
       "LoggedInElsewhere MAINTENANCE"},
  };
  for (const auto& [cause, event] : cases) {
    OnlineClient& client = AddDevice();
    StartFlow(client);
    EXPECT_THAT(EventsWithin(1), ElementsAre("Main-Loaded"));
    cause(client);
    Game.RunUntil([&] { return !Events.empty(); });
    EXPECT_THAT(EventsWithin(1), ElementsAre(event));
    EXPECT_THAT(client.Use().TakeErrors(), testing::Each(testing::StartsWith("[Server Exception]: ")));
    client.Quit();
  }
}

TEST_F(LoginTest, AFullReloadAppliesNothingAndLoadsTheBootScene) {
  OnlineClient& client =
      Game.AddClient({.Drawing = Draws::Never, .Setup = [](AppOptions& options) { options.Scenes = {"empty.yaml"}; }},
                     {{"empty.yaml", "Transform: {}"}});
  ASSERT_TRUE(client.LogIn());
  const Ref<SceneObject> inOldScene = SceneObject::Create("Menu");
  dtos::account::LoggedIn reload;
  reload.set_fullreload(true);
  reload.set_playerid("other");
  ServerConnection().Publish(msgtypes::LoggedIn, reload);
  Game.Step();
  EXPECT_FALSE(inOldScene);
  EXPECT_NE(DataOf(client).PlayerID(), "other");
}

TEST_F(LoginTest, APlatformAccountLeadsAnotherDeviceToTheGameAndNoSecretIsLogged) {
  for (const Platform platform : {Platform::Android, Platform::Ios}) {
    const auto addPhone = [&]() -> OnlineClient& {
      OnlineClient& phone =
          AddDevice([&](AppOptions& options) { options.Device.Facts.Platform = platform; },
                    {{"Configuration/AppConfig.yaml", "AppConfig: {GooglePlayServerClientId: our server}"}});
      CurrentDevice().StandIns().GameServices.Works = true;
      DeviceSettings().SetInt("debug_network_logging", 1);
      StartFlow(phone);
      return phone;
    };
    OnlineClient& first = addPhone();
    EXPECT_THAT(EventsWithin(2), ElementsAre("Main-Loaded"));
    EXPECT_EQ(DataOf(first).NativeAccountID(), "test-account");
    const char* request = platform == Platform::Android ? "RequestAuthCode(our server)" : "RequestSignature()";
    EXPECT_THAT(CurrentDevice().StandIns().GameServices.Calls(), Contains(request));
    std::string code;
    ServerConnection().Subscribe(msgtypes::DeviceLinkingStarted, this,
                                 [&](const dtos::account::DeviceLinkToken& link) { code = link.token(); });
    ServerConnection().SendMsg(msgtypes::StartDeviceLink, dtos::account::StartDeviceLink());

    OnlineClient& second = addPhone();
    EXPECT_THAT(EventsWithin(2), ElementsAre("Main-Loaded", "LoadGameAvailable"));
    // The answer to a mistyped code doesn't link the platform account.
    dtos::account::ConnectToExistingGameResult notFound;
    notFound.set_result(notFound.GAME_NOT_FOUND);
    ServerConnection().Publish(msgtypes::ConnectToExistingGameResult, notFound);
    Game.RunFor(1);
    EXPECT_THAT(second.LogLines, Not(Contains(HasSubstr("Linking"))));

    const std::string id = DataOf(first).PlayerID();
    const std::vector<std::string> secrets = {DataOf(first).AuthToken(),
                                              DataOf(second).AuthToken(),
                                              OfferedToken,
                                              code,
                                              "stand-in:",
                                              "c3RhbmQtaW46",  // a proof, as text and in base64
                                              server::TestServer::ACCESS_TOKEN};
    first.Quit();
    second.Get<PlayerDataService>().ResetPlayerTo(OfferedToken);
    Services::ResetAll();
    ASSERT_TRUE(second.LogIn());
    EXPECT_EQ(DataOf(second).PlayerID(), id);
    Game.RunFor(1);
    EXPECT_EQ(DataOf(second).NativeAccountID(), "test-account");  // or each login would ask for it again

    // A game belongs to one platform account.
    CurrentDevice().StandIns().GameServices.AccountId = "another-account";
    Services::ResetAll();
    ASSERT_TRUE(second.LogIn());
    Game.RunFor(1);
    const char* kind = platform == Platform::Android ? "LinkGoogleResult" : "LinkGameCenterResult";
    EXPECT_THAT(second.Use().TakeErrors(), Contains(testing::AllOf(HasSubstr("linking failed"), EndsWith(kind))));
    second.Quit();

    std::vector<std::string> log = first.LogLines;
    log.insert(log.end(), second.LogLines.begin(), second.LogLines.end());
    for (const auto& [type, line] : Game.Server.LogLines) log.push_back(line);
    EXPECT_THAT(log, Contains(testing::ContainsRegex("Sending message .* Login - .*deviceid")));
    for (const std::string& secret : secrets) EXPECT_THAT(log, Not(Contains(HasSubstr(secret))));
  }
}

}  // namespace
}  // namespace game
