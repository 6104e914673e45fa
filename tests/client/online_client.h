// Whole clients and a whole server in one test, on one clock, with HTTP and links in memory.
//
//     OnlineGame game;
//     OnlineClient& client = game.AddClient();
//     ASSERT_TRUE(client.LogIn());
//     ServerConnection().SendMsg(msgtypes::ForgeStart, start);
//     client.CutLinks();
//     ASSERT_TRUE(game.RunUntil([&] { return ...; }));
#pragma once

#include <chrono>
#include <filesystem>
#include <functional>
#include <list>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "client/connection/link_opener.h"
#include "client/connection/network_manager_service.h"
#include "client/connection/set_up.h"
#include "master_data/game_data.h"
#include "schemas/client/tutorial.pb.h"
#include "tests/client/client_app.h"
#include "tests/server/test_server.h"

namespace game {

/// One device's way to a `TestServer`. Each request and each attempt to connect is answered in the next update.
class TestServerAccess final : public IHttpClient, public ILinkOpener {
 public:
  explicit TestServerAccess(server::TestServer& server) : server_(server) {}

  std::shared_ptr<LinkAttempt> Open(const std::string&, uint16_t port) override {
    const auto attempt = std::make_shared<LinkAttempt>();
    attempts_.emplace_back(attempt, port);
    return attempt;
  }

  void Update() override {
    for (const std::weak_ptr<HttpRequest>& weak : std::exchange(requests_, {})) {
      if (const auto request = weak.lock()) Answer(*request);
    }
    if (HoldsLinks) return;
    for (const auto& [weak, port] : std::exchange(attempts_, {})) {
      if (const auto attempt = weak.lock()) Connect(*attempt, port);
    }
  }

  void CutLinks() {
    for (const std::shared_ptr<server::Wire>& wire : Wires) wire->Cut();
  }

  /// While this is set, new requests and links fail.
  bool IsOffline = false;
  /// While this is set, new links neither open nor fail.
  bool HoldsLinks = false;
  /// Can change or withhold the body that an address gives.
  std::function<void(const std::string& url, std::optional<std::string>& body)> EditAnswer;
  std::vector<std::string> AskedUrls;
  /// Of all links that were opened, oldest first.
  std::vector<std::shared_ptr<server::Wire>> Wires;

 private:
  void Send(std::weak_ptr<HttpRequest> request) override {
    AskedUrls.push_back(request.lock()->Url());
    requests_.push_back(std::move(request));
  }

  void Answer(HttpRequest& request) const {
    std::optional<std::string> body = server_.Get(request.Url());
    if (EditAnswer) EditAnswer(request.Url(), body);
    if (IsOffline || !body) return request.Fail(HttpError::Network, "No answer");
    request.ReceiveHeader(200, std::ssize(*body));
    request.ReceiveData(*body);
    request.Complete();
  }

  void Connect(LinkAttempt& attempt, uint16_t port) {
    if (IsOffline) {
      attempt.Outcome = LinkAttempt::Result::NetworkUnreachable;
      return;
    }
    attempt.Link = server_.Connect(port);
    attempt.Outcome = attempt.Link ? LinkAttempt::Result::Opened : LinkAttempt::Result::Refused;
    if (attempt.Link) Wires.push_back(server_.LastWire());
  }

  server::TestServer& server_;
  std::vector<std::weak_ptr<HttpRequest>> requests_;
  std::vector<std::pair<std::weak_ptr<LinkAttempt>, uint16_t>> attempts_;
};

class OnlineGame;

/// A device with a client on it. Its files outlast the client's runs.
class OnlineClient : public Object {
 public:
  OnlineClient(OnlineGame& game, ClientAppOptions options);
  ~OnlineClient() override { Quit(); }

  /// Starts a run, and makes it the current `App`. It connects once something asks for the network manager.
  void Start(AssetFiles assets = {});
  /// Ends the run in good order.
  void Quit();
  /// Ends the run like a crash: nothing more is sent or saved.
  void Kill();
  bool IsRunning() const { return app_.has_value(); }

  /// For tests that don't run the boot scene: logs in, downloads the content, and waits until all services are ready.
  /// It runs the whole game meanwhile, and leaves this client current. Returns whether that took less than a minute.
  bool LogIn();
  /// The same without the wait.
  void BeginLogIn();
  bool IsReady();

  /// Makes this client the current `App`, which `Services::Get` and its like then refer to.
  ClientApp& Use();
  template <class Service>
  Service& Get() {
    const App::Scope scope(**app_);
    return Services::Get<Service>();
  }

  void CutLinks() { Network->CutLinks(); }
  const std::filesystem::path& DeviceFolder() const { return folder_.Path(); }

  /// Changes apply from the next `Start`.
  ClientAppOptions Options;
  const std::shared_ptr<TestServerAccess> Network;
  /// Of all runs.
  std::vector<std::string> LogLines;

 private:
  friend class OnlineGame;

  OnlineGame& game_;
  TemporaryFolder folder_;
  std::optional<ClientApp> app_;
};

/// What is in store for new players. Most tests go their own way, on which hints and lessons would disturb them.
enum class Newcomers { KnowTheGame, AreGuided };

/// A server with the built content, and its clients.
class OnlineGame {
 public:
  static constexpr double STEP = std::chrono::duration<double>(server::TestServer::STEP).count();

  explicit OnlineGame(uint64_t seed = 1, Newcomers newcomers = Newcomers::KnowTheGame)
      : Server(ReadData(newcomers), seed) {
    Server.Files = server::ReadContentFiles(BuildFolder() / "content");
    if (newcomers == Newcomers::KnowTheGame) RemoveSteps(Server.Files.at("tutorial.config"));
    Server.Restart();
  }
  ~OnlineGame() { clients_.clear(); }

  /// A new device, whose client is started.
  OnlineClient& AddClient(ClientAppOptions options = {}, AssetFiles assets = {}) {
    OnlineClient& client = clients_.emplace_back(*this, std::move(options));
    client.Start(assets);
    return client;
  }

  /// One turn of the server, and then one frame of each running client.
  void Step(double seconds = STEP) {
    Server.Step(std::chrono::round<UtcTime::duration>(std::chrono::duration<double>(seconds)));
    for (OnlineClient& client : clients_) {
      if (client.app_) client.app_->Frames(1, seconds);
    }
  }
  /// Steps until the condition holds. Returns false if it doesn't within the limit.
  bool RunUntil(const std::function<bool()>& isDone, double limitSeconds = 60) {
    for (double time = 0; !isDone(); time += STEP) {
      if (IsTimeReached(time, limitSeconds)) return false;
      Step();
    }
    return true;
  }
  void RunFor(double seconds) {
    RunUntil([] { return false; }, seconds);
  }

  server::TestServer Server;

 private:
  friend class OnlineClient;

  static GameData ReadData(Newcomers newcomers) {
    GameData data = ReadGameData(BuildFolder() / "content");
    if (newcomers == Newcomers::KnowTheGame) data.economy.mutable_newaccount()->clear_firstkey();
    return data;
  }
  static void RemoveSteps(std::string& document) {
    client::TutorialData tutorial;
    tutorial.ParseFromString(document);
    for (auto& chapter : *tutorial.mutable_tutorialchapters()) chapter.clear_tutorialsteps();
    document = tutorial.SerializeAsString();
  }

  std::optional<App::Scope> current_;
  uint32_t runCount_ = 0;
  std::list<OnlineClient> clients_;
};

inline OnlineClient::OnlineClient(OnlineGame& game, ClientAppOptions options)
    : Options(std::move(options)), Network(std::make_shared<TestServerAccess>(game.Server)), game_(game) {}

inline void OnlineClient::Start(AssetFiles assets) {
  ClientAppOptions client = Options;
  client.LoadsContent = false;
  client.Setup = [this](AppOptions& options) {
    options.Device = DeviceOptions::InFolder(DeviceFolder(), options.Device.Folders.Packaged);
    options.Device.Replacements.Http = Network;
    options.StartTime = game_.Server.Now();
    options.Seed = ++game_.runCount_;
    ClientSettings settings{server::TestServer::ROUTING_HOST, server::TestServer::ACCESS_TOKEN, "", ""};
    if (Options.IsTester) settings.TesterKey = server::TestServer::TESTER_KEY;
    UseServer(options, settings, Network);
    if (Options.Setup) Options.Setup(options);
  };
  app_.emplace(assets, client).StopBeingCurrent();
  Use()->LogReceived.Subscribe(this, [this](LogType, const std::string& text) { LogLines.push_back(text); });
}

inline void OnlineClient::Quit() {
  if (app_ && App::FindCurrent() == &**app_) game_.current_.reset();
  app_.reset();
}

inline void OnlineClient::Kill() {
  CutLinks();
  const TemporaryFolder before;
  std::filesystem::copy(DeviceFolder(), before.Path(), std::filesystem::copy_options::recursive);
  Quit();
  std::filesystem::remove_all(DeviceFolder());
  std::filesystem::rename(before.Path(), DeviceFolder());
}

inline ClientApp& OnlineClient::Use() {
  game_.current_.emplace(**app_);
  return *app_;
}

inline void OnlineClient::BeginLogIn() {
  Use();
  Get<NetworkManagerService>().RequestConfigurationVersion(this, [this](const std::string& version) {
    const std::string folder = Get<NetworkManagerService>().AssetRootUrl + version + "/";
    Get<ResourceManagerService>().Load(folder + std::string(MANIFEST_NAME), this, [] {});
  });
}

inline bool OnlineClient::IsReady() {
  const App::Scope scope(**app_);
  return ServerConnection().AuthDone && Get<ResourceManagerService>().MasterLoaded() &&
         std::ranges::all_of(Services::GetInitializationServices(), [](auto& each) { return each->IsInitialized(); });
}

inline bool OnlineClient::LogIn() {
  BeginLogIn();
  return game_.RunUntil([this] { return IsReady(); });
}

}  // namespace game
