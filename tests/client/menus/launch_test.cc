#include "client/app/release.h"
#include "client/menus/main_menu/main_menu_model_display.h"
#include "client/platform/audio/music_manager.h"
#include "client/player/data/player_data_service.h"
#include "engine/graphics/screen.h"
#include "engine/models/model_quality.h"
#include "engine/models/model_renderer.h"
#include "engine/text/unicode.h"
#include "protocol/routing.h"
#include "schemas/match_validation.pb.h"
#include "schemas/protocol/account.pb.h"
#include "schemas/protocol/connection.pb.h"
#include "server/inventory.h"
#include "tests/client/menus/game_user.h"
#include "tests/small_disk.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

class LaunchTest : public testing::Test {
 protected:
  ScriptedPlayer& Player() { return user_.Player(); }
  void ReachMenu() { user_.ReachMenu(); }
  void Relaunch() {
    client_.Network->AskedUrls.clear();
    user_.Relaunch();
  }
  /// The game's content comes through `http`.
  void RelaunchWith(const std::shared_ptr<IHttpClient>& http) {
    client_.Options.Setup = [http](AppOptions& options) {
      options.Scenes = GetScenes();
      options.Device.Replacements.Http = http;
    };
    Relaunch();
  }
  std::string PlayerId() { return client_.Get<PlayerDataService>().PlayerID(); }
  std::vector<std::string> DownloadedFiles() const {
    std::vector<std::string> files;
    for (const std::string& url : client_.Network->AskedUrls) {
      if (url.ends_with(".config") || url.ends_with(".csv")) files.push_back(url.substr(url.rfind('/') + 1));
    }
    return files;
  }
  /// Waits for a panel with that title, and leaves a picture of it.
  void ExpectPanel(const std::string& title, const std::string& picture) {
    Player().WaitFor(OnScreen::Text(title), 30);
    Player().Wait(0.5);
    client_.Use().TakePicture("launch_" + picture);
  }
  void EditRouting(const std::string& from, const std::string& to) {
    client_.Network->EditAnswer = [=](const std::string&, std::optional<std::string>& body) {
      if (body && body->starts_with("{\"rules\"")) body->replace(body->find(from), from.size(), to);
    };
  }

  OnlineGame game_;
  /// Development builds ignore the routing's verdicts.
  GameUser user_{game_, {.Setup = [](AppOptions& options) { options.Device.Application.Version = GAME_VERSION; }}};
  OnlineClient& client_ = user_.Client;
};

TEST_F(LaunchTest, ShowsThePlayerOnTheMenuAndKeepsTheAccount) {
  ReachMenu();
  const std::string id = PlayerId();
  const server::Account account = game_.Server.GetAccount(id);
  for (const std::string& text : {ToUpperCase(account.name()), std::string("Berserker"), std::string("100")}) {
    EXPECT_TRUE(Player().Sees(OnScreen::Text(text))) << text;
  }
  EXPECT_TRUE(CurrentScene().FindComponents<MainMenuModelDisplay>().at(0)->GetComponentInChildren<ModelRenderer>());
  EXPECT_TRUE(MusicManager::CurrentMusicAsset());
  EXPECT_THAT(DownloadedFiles(), Contains("flow.config"));
  Player().Wait(0.6);  // until the buttons have slid in
  client_.Use().TakePicture("main_menu");

  dtos::inventory::WalletBalance wallet;
  wallet.set_soft_currency(12500);
  game_.Server.Game().Push(id, msgtypes::WalletBalance, wallet);
  Player().WaitFor(OnScreen::Text("12,500"));

  Player().Tap("MainMenu/Places/Keys");  // which shows gems alone
  Player().WaitUntilGone("MainMenu");
  wallet.set_soft_currency(13700);
  game_.Server.Game().Push(id, msgtypes::WalletBalance, wallet);
  Player().Wait(1);
  Player().PressBack();
  Player().WaitFor("MainMenu");
  EXPECT_TRUE(Player().Sees(OnScreen::Text("12,500"))) << "it counts on from what the player saw last";
  Player().WaitFor(OnScreen::Text("13,700"));

  Relaunch();
  ReachMenu();
  EXPECT_EQ(PlayerId(), id);
  EXPECT_THAT(DownloadedFiles(), ElementsAre("master.config"));
}

TEST_F(LaunchTest, TheMenuHasSmoothEdgesWhileTheDeviceCanAffordThem) {
  ReachMenu();
  const auto samplesAfter = [&](int frames, double seconds) {
    for (int i = 0; i < frames; ++i) game_.Step(seconds);
    return CurrentScreen().Samples();
  };
  ModelQuality::Current().AllowsFineDetail = false;
  EXPECT_EQ(samplesAfter(1, 1.0 / 30), 1);
  ModelQuality::Current().AllowsFineDetail = true;
  EXPECT_EQ(samplesAfter(5, 0.5), 4) << "a hitch";
  EXPECT_EQ(samplesAfter(60, 1.0 / 30), 4);
  client_.Use()->SetMinimized(true);
  EXPECT_EQ(samplesAfter(60, 1.0 / 20), 4) << "a minimised window gets few frames on any device";
  client_.Use()->SetMinimized(false);
  EXPECT_EQ(samplesAfter(30, 1.0 / 15), 1);
  EXPECT_EQ(samplesAfter(60, 1.0 / 30), 1) << "it doesn't switch back and forth";
}

TEST_F(LaunchTest, FetchesOnlyWhatHasChangedAndShowsItsProgress) {
  ReachMenu();
  std::string& table = game_.Server.Files.at("localization.csv");
  table.replace(table.find("menu_versus,Versus"), 18, "menu_versus,Arenas");
  table += "padding," + std::string((3 << 20) - table.size(), 'x') + ",x\n";
  game_.Server.Restart();
  client_.Network->EditAnswer = [](const std::string& url, std::optional<std::string>& body) {
    if (url.ends_with(".csv")) body.reset();
  };
  Relaunch();
  Player().WaitFor(OnScreen::Text("Downloading 0.0 of 3.0 MB"));
  ExpectPanel("No connection", "download_problem");

  client_.Network->EditAnswer = {};
  ReachMenu();
  EXPECT_TRUE(Player().Sees(OnScreen::Text("Arenas")));
  EXPECT_THAT(DownloadedFiles(), testing::Each(testing::AnyOf("master.config", "localization.csv")));
}

/// Fetches everything at once, but of one file only the beginning.
class StalledDownload final : public IHttpClient {
 public:
  StalledDownload(server::TestServer& server, std::string file) : server_(server), file_(std::move(file)) {}

  void Update() override {
    for (const std::weak_ptr<HttpRequest>& weak : std::exchange(requests_, {})) {
      const std::shared_ptr<HttpRequest> request = weak.lock();
      if (!request) continue;
      const std::optional<std::string> body = server_.Get(request->Url());
      if (IsOffline || !body) {
        request->Fail(HttpError::Network, "No answer");
        continue;
      }
      const bool isStalled = request->Url().ends_with(file_);
      request->ReceiveHeader(200, std::ssize(*body));
      request->ReceiveData(isStalled ? body->substr(0, 1) : *body);
      if (!isStalled) request->Complete();
    }
  }

  bool IsOffline = false;

 private:
  void Send(std::weak_ptr<HttpRequest> request) override { requests_.push_back(std::move(request)); }

  server::TestServer& server_;
  std::string file_;
  std::vector<std::weak_ptr<HttpRequest>> requests_;
};

TEST_F(LaunchTest, ALostNetworkIsToldOfOnceDuringADownload) {
  const auto http = std::make_shared<StalledDownload>(game_.Server, "localization.csv");
  RelaunchWith(http);
  Player().WaitFor("Downloading");
  http->IsOffline = client_.Network->IsOffline = true;
  client_.CutLinks();
  int changes = 0;
  bool isTold = false;
  for (double time = 0; time < 15; time += OnlineGame::STEP) {
    game_.Step();
    const bool wasTold = std::exchange(isTold, Player().Sees(OnScreen::Text("No connection")));
    changes += wasTold != isTold;
  }
  EXPECT_TRUE(isTold);
  EXPECT_EQ(changes, 1);
}

TEST_F(LaunchTest, AfterABreakItShowsThatItGoesOn) {
  RelaunchWith(std::make_shared<StalledDownload>(game_.Server, "master.config"));
  game_.RunFor(2);
  client_.Network->IsOffline = true;
  client_.CutLinks();
  Player().WaitFor(OnScreen::Text("No connection"));
  client_.Network->IsOffline = false;
  Player().WaitFor(OnScreen::Text("Connecting…"));
}

TEST(LaunchInterruptionTest, ACutOrACrashInAnyFrameLeadsToTheMenuWithTheSameAccount) {
  for (const bool isCrash : {false, true}) {
    bool hadReachedMenu = false;
    for (int frames = 1; !hadReachedMenu; ++frames) {
      SCOPED_TRACE(fmt::format("{} after {} frames", isCrash ? "crash" : "cut", frames));
      OnlineGame game;
      OnlineClient& client = game.AddClient(WithBootScene({.Drawing = Draws::Never}));
      for (int i = 0; i < frames; ++i) game.Step();
      hadReachedMenu = PlayerOf(game, client).Sees("MainMenu");
      const Ref<PlayerDataService> before = Services::Find<PlayerDataService>();
      const std::string id = before && !before->Data().AuthToken().empty() ? before->PlayerID() : "";
      if (isCrash) {
        client.Kill();
        client.Start();
      } else {
        client.CutLinks();
        client.Network->IsOffline = true;
        game.RunFor(1);
        client.Network->IsOffline = false;
      }
      ScriptedPlayer player = PlayerOf(game, client);
      ASSERT_NO_THROW(WaitForMainMenu(player));
      if (!id.empty()) {
        EXPECT_EQ(client.Get<PlayerDataService>().PlayerID(), id);
      }
      client.Use().TakeErrors();  // failed downloads are logged
    }
  }
}

TEST(QuickUpgradesTest, TheSecondChangesNothingIfTheFirstHasSpentTheGold) {
  constexpr int NEVER = -1;
  for (const int stepsBeforeCut : {NEVER, 0, 1, 2}) {
    SCOPED_TRACE(stepsBeforeCut);
    OnlineGame game;
    OnlineClient& client = game.AddClient(WithBootScene({.Drawing = Draws::Never}));
    ScriptedPlayer player = PlayerOf(game, client);
    WaitForMainMenu(player);
    PlayerDataService& service = client.Get<PlayerDataService>();
    game.Server.Game().EditAccount(service.PlayerID(), [](server::Account& account) {
      for (dtos::inventory::Unit& unit : *account.mutable_units()) unit.set_xp(100);
    });
    // The player has 100 gold, and these cost 100 and 50.
    service.UpgradeUnit(service.Blueprints()->Get("leapers"));
    for (int step = 0; step < stepsBeforeCut; ++step) game.Step();
    if (stepsBeforeCut != NEVER) client.CutLinks();
    service.UpgradeUnit(service.Blueprints()->Get("raiders"));
    const auto settle = [&] {
      game.RunUntil([] { return ServerConnection().UnacknowledgedRequests().empty(); });
      game.RunFor(1);
    };
    settle();
    EXPECT_EQ(service.Data().Wallet()->soft_currency(), 0);
    EXPECT_EQ(service.Data().GetUnit("leapers")->level(), 2);
    EXPECT_EQ(service.Data().GetUnit("raiders")->level(), 1);

    EXPECT_NO_THROW(player.Tap("MainMenu/Settings")) << "something is in the way";
    game.Server.Game().EditAccount(service.PlayerID(),
                                   [](server::Account& account) { server::AddCurrency(account, {.Gold = 50}); });
    service.UpgradeUnit(service.Blueprints()->Get("raiders"));
    settle();
    EXPECT_EQ(service.Data().GetUnit("raiders")->level(), 2);
  }
}

TEST_F(LaunchTest, WithoutAServerItSaysSoAndKeepsTrying) {
  game_.Server.Stop();
  ExpectPanel("No connection", "no_server");
  const size_t attempts = client_.Network->AskedUrls.size();
  Player().Tap(OnScreen::Text("Try again"));
  EXPECT_EQ(client_.Network->AskedUrls.size(), attempts + 1);
  ExpectPanel("No connection", "no_server");
  game_.Server.Restart();
  ReachMenu();
  client_.Use().TakeErrors();
}

TEST_F(LaunchTest, AfterMaintenanceARetryGetsIn) {
  EditRouting("\"id\"", R"("maintenance":{"ends":"soon"},"id")");
  Relaunch();
  ExpectPanel("Maintenance break", "maintenance");
  client_.Network->EditAnswer = {};
  Player().Tap(OnScreen::Text("Try again"));
  ReachMenu();

  EditRouting("\"*\"", "\"2.*\"");
  Relaunch();
  ExpectPanel("Update required", "update_required");
  Player().Tap(OnScreen::Text("Update"));
  EXPECT_THAT(client_.Use()->GetDevice().StandIns().System.Calls(), Contains(HasSubstr("market://")));

  EditRouting(std::string(GAME_MODEL_VERSION), "newer");
  Relaunch();
  ExpectPanel("New battle rules", "new_rules");
}

TEST_F(LaunchTest, MaintenanceThatWasOnlyARestartOfTheServerEndsByItself) {
  ReachMenu();
  const auto routing =
      game_.Server.Get(fmt::format("{}/{}.json", server::TestServer::ROUTING_HOST, server::TestServer::ACCESS_TOKEN));
  client_.Network->EditAnswer = [&](const std::string& url, std::optional<std::string>& body) {
    if (url.find(".json") != std::string::npos) body = routing;  // from another machine, which goes on
  };
  game_.Server.Stop();
  ExpectPanel("Maintenance break", "maintenance_in_menu");
  game_.Server.Restart();
  ReachMenu();
  client_.Use().TakeErrors();
}

TEST_F(LaunchTest, MaintenanceThatOnlyTheServerAnnouncesHasItsScreenToo) {
  EditRouting("maintenance", "note");
  game_.Server.Game().ScheduleMaintenance(game_.Server.Now());
  Player().WaitFor(OnScreen::Text("Maintenance break"));
  game_.RunFor(10);
  EXPECT_EQ(client_.Network->Wires.size(), 1u);

  client_.Network->EditAnswer = {};
  game_.Server.Restart();
  Player().Tap(OnScreen::Text("Try again"));
  ReachMenu();
  client_.Use().TakeErrors();
}

TEST_F(LaunchTest, AnErrorDuringTheDownloadEndsWithTheNextLogin) {
  client_.Network->EditAnswer = [](const std::string& url, std::optional<std::string>& body) {
    if (url.ends_with(".csv")) body.reset();
  };
  Relaunch();
  Player().WaitFor("Downloading");
  EditRouting("\"id\"", R"("maintenance":{"ends":"soon"},"id")");
  client_.Get<NetworkManagerService>().Connection().Disconnect("test", false);
  client_.Get<NetworkManagerService>().Retry();
  Player().WaitFor(OnScreen::Text("Maintenance break"));

  client_.Network->EditAnswer = {};
  Player().WaitUntilUsable(OnScreen::Text("Try again"));
  Player().Tap(OnScreen::Text("Try again"));
  ReachMenu();
}

TEST_F(LaunchTest, NewContentThatIsAnnouncedWhileTheMenuLoadsIsNotMissed) {
  Player().WaitFor("Loading");
  ServerConnection().Publish(msgtypes::NewGameConfig, dtos::account::NewGameConfig());
  game_.RunFor(2);
  EXPECT_TRUE(Player().Sees("NewContent"));
  client_.Use().TakeErrors();
}

TEST_F(LaunchTest, OneWrongByteInEachCachedFileIsMendedWithoutAWord) {
  ReachMenu();
  std::vector<std::string> damaged;
  for (const auto& file : ListFiles(GetContentCacheFolder())) {
    std::string bytes = ReadFile(file);
    if (bytes.empty() || file.filename() == MANIFEST_FILE) continue;
    bytes[bytes.size() / 2] ^= 1;
    WriteFile(file, bytes);
    damaged.push_back(file.filename());
  }
  std::filesystem::remove(GetContentCacheFolder() / "sieges.config");
  Relaunch();
  ReachMenu();
  EXPECT_THAT(DownloadedFiles(), testing::IsSupersetOf(damaged));
  EXPECT_THAT(damaged, testing::IsSupersetOf({"localization.csv", "sieges.config"}));
}

TEST_F(LaunchTest, ADocumentThatArrivedDamagedIsFetchedAgainAfterARestart) {
  for (const char* file : {"/entities.config", "/flow.config", "/sieges.config", "/localization.csv"}) {
    SCOPED_TRACE(file);
    client_.Network->EditAnswer = [=](const std::string& url, std::optional<std::string>& body) {
      if (url.ends_with(file)) body->assign(body->size(), '\xFF');
    };
    client_.Use();
    std::filesystem::remove_all(GetContentCacheFolder());
    Relaunch();
    ExpectPanel("Damaged files", "damaged");

    client_.Network->EditAnswer = {};
    Player().WaitUntilUsable(OnScreen::Text("Restart"));
    Player().Tap(OnScreen::Text("Restart"));
    ReachMenu();
    client_.Use().TakeErrors();
  }
}

TEST_F(LaunchTest, AFullDiskIsNamedUntilThereIsSpace) {
  const SmallDisk disk(4096);
  if (!disk.IsMounted()) GTEST_SKIP() << "This machine allows no mounts.";
  client_.Options.Setup = [&](AppOptions& options) {
    options.Scenes = GetScenes();
    options.Device.Folders.Cache = disk.Path();
  };
  disk.Fill();
  Relaunch();
  ExpectPanel("Storage problem", "storage_problem");
  client_.Network->IsOffline = true;
  client_.CutLinks();
  game_.RunFor(10);
  EXPECT_FALSE(Player().Sees(OnScreen::Text("No connection"))) << "there are two panels";
  client_.Network->IsOffline = false;
  disk.MakeSpace();
  ReachMenu();
  client_.Use().TakeErrors();
}

TEST_F(LaunchTest, NoAccountIsMadeThatTheDeviceCouldNotKeep) {
  client_.Quit();
  std::filesystem::remove_all(client_.DeviceFolder() / "data");
  WriteFile(client_.DeviceFolder() / "data", "a file in place of the folder");
  user_.Restart();
  ExpectPanel("Storage problem", "no_place_for_account");
  game_.RunFor(10);
  EXPECT_THAT(game_.Server.LogLines, testing::Each(testing::Pair(testing::_, testing::Not(HasSubstr("registered")))));

  std::filesystem::remove(client_.DeviceFolder() / "data");
  ReachMenu();
  const std::string id = PlayerId();
  client_.Use().TakeErrors();
  Relaunch();
  ReachMenu();
  EXPECT_EQ(PlayerId(), id);
}

TEST_F(LaunchTest, WhoeverTheServerHasForgottenCanWaitForItOrStartAnew) {
  ReachMenu();
  const std::string id = PlayerId();
  const std::string token = client_.Get<PlayerDataService>().Data().AuthToken();
  const auto edit = [&](const char* sql) { game_.Server.Game().Db().ExecuteScript(sql); };
  edit("CREATE TABLE backup AS SELECT * FROM tokens; DELETE FROM tokens");
  Relaunch();
  ExpectPanel("Unknown account", "unknown_account");
  edit("INSERT INTO tokens SELECT * FROM backup");
  Player().Tap(OnScreen::Text("Try again"));
  ReachMenu();
  EXPECT_EQ(PlayerId(), id);

  edit("DELETE FROM tokens");
  client_.CutLinks();
  ExpectPanel("Unknown account", "unknown_account_in_menu");
  user_.Tap(OnScreen::Text("Start anew"));
  ReachMenu();
  EXPECT_NE(PlayerId(), id);
  EXPECT_THAT(ReadFile(client_.DeviceFolder() / "data/credentials"), HasSubstr(token)) << "it can't be had again";
}

TEST_F(LaunchTest, TellsOfAKeptWinThatNobodyCanJudge) {
  ReachMenu();
  const std::filesystem::path file = client_.DeviceFolder() / "data/unconfirmed_win";
  dtos::validation::ValidateGame olderWin;
  olderWin.set_player(PlayerId());
  olderWin.mutable_match()->set_version("older content");
  const std::function<void()> cases[] = {
      [&] { WriteFile(file, olderWin.SerializeAsString()); },
      [&] { std::filesystem::create_directories(file / "a folder in its place"); },
  };
  for (const auto& leaveWin : cases) {
    client_.Quit();
    leaveWin();
    user_.Restart();
    ReachMenu();
    ExpectPanel("A doubtful victory", "doubtful_victory");
    Relaunch();
    ReachMenu();
    EXPECT_NO_THROW(Player().Tap("MainMenu/Settings")) << "the notice is back";
  }
}

TEST_F(LaunchTest, AKeptWinOfAnotherPlayerDoesntEndTheSession) {
  ReachMenu();
  dtos::validation::ValidateGame win;
  win.set_player("somebody else");
  win.mutable_match()->set_version(game_.Server.Game().ConfigurationVersion());
  client_.Quit();
  WriteFile(client_.DeviceFolder() / "data/unconfirmed_win", win.SerializeAsString());
  user_.Restart();
  ReachMenu();
  game_.RunFor(5);
  EXPECT_TRUE(ServerConnection().AuthDone);
  EXPECT_NO_THROW(Player().Tap("MainMenu/Settings"));
}

TEST_F(LaunchTest, EachServerKeepsItsOwnAccountAndGetsNoRequestOfAnother) {
  int moves = 0;
  const auto moveTo = [&](const std::string& host) {
    const std::string mark = fmt::format("move {}", ++moves);
    EditRouting(std::string(server::TestServer::HOST), host);
    ServerConnection().Disconnect("test", true);
    client_.Get<PlayerDataService>().MarkStoryRead(mark);
    ASSERT_TRUE(game_.RunUntil([&] { return ServerConnection().Server() == host; }));
    client_.Get<PlayerDataService>().MarkUnitUsed(mark);
    game_.RunFor(2);
    ReachMenu();
    EXPECT_FALSE(client_.Get<PlayerDataService>().IsStoryRead(mark));
    EXPECT_TRUE(client_.Get<PlayerDataService>().Data().IsNewUnit(mark));
  };
  ReachMenu();
  const std::string first = PlayerId();
  moveTo("other.test");
  const std::string second = PlayerId();
  EXPECT_NE(second, first);
  moveTo(std::string(server::TestServer::HOST));
  EXPECT_EQ(PlayerId(), first);
  EXPECT_FALSE(client_.Get<PlayerDataService>().Data().IsNewUnit("move 1"));
  moveTo("other.test");
  EXPECT_EQ(PlayerId(), second);
}

TEST_F(LaunchTest, ABannedPlayerCanWriteToSupportAndReturnOnceForgiven) {
  ReachMenu();
  const std::string id = PlayerId();
  game_.Server.Game().EditAccount(id, [](server::Account& account) { account.add_tags("banned"); });
  Relaunch();
  ExpectPanel("Account banned", "banned");
  EXPECT_FALSE(Player().Sees("Spinner"));
  SupportStandIn& support = client_.Use()->GetDevice().StandIns().Support;
  support.Works = false;
  Player().Tap(OnScreen::Text("Write to us"));
  EXPECT_EQ(support.Calls().back(), "ShowConversation()");
  ExpectPanel("Support isn't available", "banned_without_support");

  game_.Server.Game().EditAccount(id, [](server::Account& account) { account.clear_tags(); });
  Player().Tap(OnScreen::Text("Restart"));
  ReachMenu();
  client_.Use().TakeErrors();
}

TEST_F(LaunchTest, WithoutTheContentHostItSaysSoAndKeepsTrying) {
  client_.Network->EditAnswer = [](const std::string& url, std::optional<std::string>& body) {
    if (url.ends_with("master.config")) body.reset();
  };
  ExpectPanel("No connection", "no_content_host");
  client_.Network->EditAnswer = {};
  ReachMenu();
}

TEST_F(LaunchTest, AStartThatHangsOffersARestart) {
  client_.Network->HoldsLinks = true;
  ExpectPanel("This is taking longer than it should.", "slow");
  client_.Network->HoldsLinks = false;
  Player().Tap(OnScreen::Text("Restart"));
  ReachMenu();
}

TEST_F(LaunchTest, ALoginElsewhereEndsTheSessionUntilThePlayerRestarts) {
  ReachMenu();
  OnlineClient& other = game_.AddClient(WithBootScene());
  other.Quit();
  std::filesystem::copy(client_.DeviceFolder(), other.DeviceFolder(),
                        std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
  other.Start();
  ExpectPanel("Playing elsewhere", "elsewhere");
  client_.Get<PlayerDataService>().MarkStoryRead("prologue");
  game_.RunFor(10);
  EXPECT_FALSE(Player().Sees(OnScreen::Text("Connection lost"))) << "it waits for a connection that stays closed";
  EXPECT_TRUE(PlayerOf(game_, other).Sees("MainMenu")) << "the first device took the account back by itself";

  Player().Tap(OnScreen::Text("Restart"));
  ReachMenu();
}

TEST_F(LaunchTest, TwoStartsWithOneAccountDoNotKeepThrowingEachOtherOut) {
  ReachMenu();
  client_.Quit();
  OnlineClient& other = game_.AddClient(WithBootScene());
  other.Quit();
  std::filesystem::copy(client_.DeviceFolder(), other.DeviceFolder(),
                        std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
  game_.Server.Files.at("localization.csv") += "new,new,new\n";
  game_.Server.Restart();
  client_.Network->Wires.clear();
  for (OnlineClient* client : {&client_, &other}) {
    client->Network->EditAnswer = [](const std::string& url, std::optional<std::string>& body) {
      if (url.ends_with(".csv")) body.reset();
    };
    client->Start();
  }
  game_.RunFor(10);  // while both download, one login ends the other's session
  EXPECT_LT(client_.Network->Wires.size(), 5u);

  for (OnlineClient* client : {&client_, &other}) client->Network->EditAnswer = {};
  const auto isOut = [&](OnlineClient& client) {
    return PlayerOf(game_, client).Sees(OnScreen::Text("Playing elsewhere"));
  };
  ASSERT_TRUE(game_.RunUntil([&] { return isOut(client_) || isOut(other); }, 30));
  ScriptedPlayer winner = PlayerOf(game_, isOut(other) ? client_ : other);
  WaitForMainMenu(winner);
  for (OnlineClient* client : {&client_, &other}) client->Use().TakeErrors();
}

TEST_F(LaunchTest, TheMenuTellsOfMaintenanceErrorsAndALostConnection) {
  ReachMenu();
  client_.Network->IsOffline = true;
  client_.CutLinks();
  client_.Get<PlayerDataService>().MarkStoryRead("prologue");  // now the player waits for something
  ExpectPanel("Connection lost", "connection_lost");
  client_.Network->IsOffline = false;
  Player().WaitUntilGone(OnScreen::Text("Connection lost"));

  game_.Server.Game().Push(PlayerId(), msgtypes::ServiceError, dtos::listener::ServiceError());
  ExpectPanel("Something went wrong", "server_error");
  Player().Tap(OnScreen::Text("Restart"));
  ReachMenu();

  game_.Server.Game().ScheduleMaintenance(game_.Server.Now() + std::chrono::seconds(20));
  ExpectPanel("Maintenance is about to begin", "maintenance_alert");
  ExpectPanel("Maintenance break", "maintenance_begun");
  client_.Use().TakeErrors();
}

TEST_F(LaunchTest, TheBackKeyAsksBeforeItQuits) {
  ReachMenu();
  ScriptedPlayer player = Player();
  player.PressBack();
  ExpectPanel("Leave the game?", "quit");
  player.PressBack();
  player.WaitUntilGone(OnScreen::Text("Leave the game?"));
  player.PressBack();
  player.WaitUntilUsable(OnScreen::Text("Quit"));
  player.Tap(OnScreen::Text("Quit"));
  EXPECT_FALSE(client_.Use()->IsRunning());
}

}  // namespace
}  // namespace game
