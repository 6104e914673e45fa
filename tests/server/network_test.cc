// The server on real sockets: in this process with its threads, and as the program.
#include <fcntl.h>
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <asio/read.hpp>
#include <asio/write.hpp>
#include <list>
#include <random>
#include <thread>

#include "base/text.h"
#include "server/database.h"
#include "server/game_server.h"
#include "server/network/network_server.h"
#include "tests/server/small_game.h"
#include "tests/server/tls_network.h"
#include "tests/temporary_folder.h"

namespace game::server {
namespace {

/// A folder with the small game's documents in "content".
class ServerFolder : public TemporaryFolder {
 public:
  ServerFolder() {
    GameData data = SmallGame();
    WriteDocuments(Content(), data.AllDocuments());
    WriteFile(Content() / "large.csv", std::string(4 << 20, 'x'));
  }
  std::filesystem::path Content() const { return Path() / "content"; }
  std::filesystem::path Data() const { return Path() / "data"; }
};

class NetworkThreadsTest : public testing::Test {
 protected:
  NetworkOptions MakeOptions() const {
    NetworkOptions options;
    options.ContentFolder = folder_.Content();
    options.DataFolder = folder_.Data();
    options.GamePort = options.RelayPort = options.HttpPort = 0;
    // So that a slow machine can't run into them.
    options.Server.BotDelay = options.Relay.StartTimeout = std::chrono::hours(1);
    options.Server.Limits.LoginTimeout = options.Relay.Limits.LoginTimeout = std::chrono::hours(1);
    return options;
  }

  TestClient& Connect(uint16_t port) {
    TestClient& client = clients_.emplace_back(network_.Waiter());
    client.Connect(network_.Connect(port));
    return client;
  }
  TestClient& NewPlayer() {
    TestClient& client = Connect(settings_.GamePort);
    client.LogIn();
    return client;
  }

  uint16_t HttpPort() const { return *ParseNumber<uint16_t>(Split(settings_.RoutingHost, ':').back()); }

  /// All that comes back until the server closes the connection.
  std::string Exchange(uint16_t port, const std::string& request) {
    asio::ip::tcp::socket socket = network_.OpenSocket(port);
    return Exchange(socket, request);
  }
  static std::string Exchange(asio::ip::tcp::socket& socket, const std::string& request) {
    asio::error_code ignored;
    asio::write(socket, asio::buffer(request), ignored);
    std::string response;
    asio::read(socket, asio::dynamic_buffer(response), ignored);
    return response;
  }
  std::string Get(const std::string& path) { return Exchange(HttpPort(), "GET " + path + " HTTP/1.1\r\n\r\n"); }

  /// The path of the content's files.
  std::string GetContentRoot(const dtos::account::LoggedIn& login) const {
    return login.assetsroot().substr(settings_.RoutingHost.size()) + login.configurationversion() + "/";
  }

  static constexpr int MORE_THAN_ARE_KEPT = 1100;
  static void AllowManySockets() {
    rlimit limit{};
    getrlimit(RLIMIT_NOFILE, &limit);
    limit.rlim_cur = limit.rlim_max;
    setrlimit(RLIMIT_NOFILE, &limit);
  }

  ServerFolder folder_;
  NetworkServer server_{MakeOptions()};
  ClientSettings settings_ = ReadClientSettings(folder_.Data() / NetworkServer::CLIENT_SETTINGS_FILE);
  TlsNetwork network_{settings_};
  std::list<TestClient> clients_;
};

TEST_F(NetworkThreadsTest, OnlyALoopbackServerHasAKeyForTesters) {
  const std::filesystem::path file = folder_.Data() / NetworkServer::TESTER_SETTINGS_FILE;
  TestClient& client = Connect(settings_.GamePort);
  client.LogIn();
  client.Connect(network_.Connect(settings_.GamePort));
  dtos::account::Login login;
  login.set_authtoken(client.Token);
  login.set_testerkey(ReadClientSettings(file).TesterKey);
  client.Ask(msgtypes::Login, login);
  EXPECT_THAT(client.Last<dtos::account::LoggedIn>().tags(), testing::Contains("debug"));

  const ServerFolder open;
  NetworkOptions options = MakeOptions();
  options.ContentFolder = open.Content();
  options.DataFolder = open.Data();
  { const NetworkServer local(options); }
  EXPECT_TRUE(std::filesystem::exists(open.Data() / NetworkServer::TESTER_SETTINGS_FILE));
  options.Address = "0.0.0.0";
  options.Server.Host = "localhost";
  const NetworkServer server(options);
  EXPECT_FALSE(std::filesystem::exists(open.Data() / NetworkServer::TESTER_SETTINGS_FILE));
}

TEST_F(NetworkThreadsTest, TwoPlayersGoFromRegistrationThroughARankedMatch) {
  const BattleData data(SmallGame());
  std::vector<std::pair<TestClient*, TestClient*>> players = {{&NewPlayer(), nullptr}, {&NewPlayer(), nullptr}};
  for (auto& [main, relay] : players) {
    for (const char* siege : {"first", "second"}) main->Ask(msgtypes::ValidateGame, PlaySiege(data, *main, siege));
    main->Ask(msgtypes::PvPMatchmake, dtos::matchmake::PvPMatchmake());
  }
  for (auto& [main, relay] : players) {
    main->Await(msgtypes::PvPMatchData);
    relay = &Connect(static_cast<uint16_t>(main->Last<dtos::matchmake::PvPMatchData>().serverport()));
    relay->Send(msgtypes::MultiplayerLogin, main->MakeRelayLogin(main->AsPlayer()));
  }
  for (auto& [main, relay] : players) {
    relay->Await(msgtypes::MultiplayerPlayersConnected);
    relay->Send(msgtypes::MultiplayerClientReady, dtos::multiplayer::ClientReady());
  }
  for (auto& [main, relay] : players) {
    relay->Await(msgtypes::MultiplayerMatchStart);
    relay->Send(msgtypes::MultiplayerInput, MakeInput(0, 0, core::ForfeitCommand()));  // only player 0's counts
  }
  for (auto& [main, relay] : players) main->Send(msgtypes::ValidateGame, PlayRelayedMatch(data, *main, *relay));
  for (auto& [main, relay] : players) {
    main->AwaitAck();
    EXPECT_TRUE(main->Last<dtos::validation::GameValidated>().clientandserverresultsequal());
  }

  // A closing link delivers its last message.
  server_.WithGameServer([](GameServer& game) { game.ScheduleMaintenance(game.Now()); });
  players[0].first->WaitFor([&] { return !players[0].first->IsConnected(); });
  EXPECT_TRUE(players[0].first->Has(msgtypes::DisconnectPlayer));
}

TEST_F(NetworkThreadsTest, WantsItsOwnClientCertificateAndModernTls) {
  const auto isServed = [&](const std::function<void(SSL_CTX*)>& setUp) {
    asio::ssl::context tls(asio::ssl::context::tls_client);
    setUp(tls.native_handle());
    TestClient client(network_.Waiter());
    try {
      client.Connect(network_.Connect(settings_.GamePort, tls));
    } catch (const std::system_error&) {
      return false;
    }
    return !client.LogIn().empty();  // in TLS 1.3, the client finishes its handshake before it is judged
  };
  const auto upTo = [&](int version) {
    return [&, version](SSL_CTX* tls) {
      SetUpTls(tls, settings_.ClientCertificate, settings_.ServerCertificate);
      SSL_CTX_set_security_level(tls, 0);
      SSL_CTX_set_min_proto_version(tls, TLS1_VERSION);
      SSL_CTX_set_max_proto_version(tls, version);
    };
  };
  EXPECT_TRUE(isServed(upTo(TLS1_2_VERSION)));
  EXPECT_FALSE(isServed(upTo(TLS1_1_VERSION)));
  EXPECT_FALSE(isServed([&](SSL_CTX* tls) {
    SetUpTls(tls, settings_.ClientCertificate, settings_.ServerCertificate);
    SSL_CTX_set1_groups_list(tls, "P-384:P-521:ffdhe8192");
  })) << "a flood of these would hold up the matches";
  EXPECT_FALSE(isServed([](SSL_CTX*) {}));
  const Keys foreign = LoadOrMakeKeys(folder_.Path() / "foreign.json");
  EXPECT_FALSE(isServed([&](SSL_CTX* tls) { SetUpTls(tls, foreign.ClientBundle, settings_.ServerCertificate); }));

  EXPECT_EQ(std::filesystem::status(folder_.Data() / "keys.json").permissions() & std::filesystem::perms::others_all,
            std::filesystem::perms::none);
  EXPECT_THAT([&] { NetworkServer second(MakeOptions()); },
              testing::ThrowsMessage<DatabaseError>(testing::HasSubstr("locked")));
}

TEST_F(NetworkThreadsTest, ServesOnlyTheContentWhateverOthersDoToItsPorts) {
  using testing::StartsWith;
  AllowManySockets();
  std::vector<asio::ip::tcp::socket> silent;
  for (int i = 0; i < MORE_THAN_ARE_KEPT; ++i) silent.push_back(network_.OpenSocket(HttpPort()));
  for (int i = 0; i < 20; ++i) silent.push_back(network_.OpenSocket(settings_.GamePort));
  Exchange(settings_.GamePort, std::string(100'000, 'x'));
  EXPECT_EQ(Exchange(HttpPort(), "GET /" + std::string(100'000, 'x')), "");
  EXPECT_THAT(Exchange(HttpPort(), "\xFF\x01 nonsense\r\n\r\n"), StartsWith("HTTP/1.1 400"));

  const auto login = NewPlayer().Last<dtos::account::LoggedIn>();
  ASSERT_THAT(login.assetsroot(), StartsWith(settings_.RoutingHost));
  const std::string root = GetContentRoot(login);
  const std::string file = ReadFile(folder_.Content() / "game.config");
  EXPECT_THAT(Get(root + "game.config"),
              testing::AllOf(StartsWith("HTTP/1.1 200"), testing::EndsWith("\r\n\r\n" + file),
                             testing::HasSubstr(fmt::format("Content-Length: {}\r\n", file.size()))));
  EXPECT_THAT(Get("/" + settings_.AccessToken + ".json?r=5"), testing::HasSubstr(R"("url":"127.0.0.1")"));
  const std::string profiles = login.profileurl().substr(login.profileurl().find('/')) + "/";
  EXPECT_THAT(Get(profiles + login.playerid() + ".json"),
              testing::AllOf(StartsWith("HTTP/1.1 200"), testing::HasSubstr(R"("name":"red lion")")));
  for (const std::string& path :
       {profiles + "nobody.json", root + "../data/keys.json", root + "%2e%2e%2fdata%2fkeys.json",
        root + "../content/game.config", root, root + folder_.Data().string() + "/keys.json",
        std::string("/../data/keys.json"), std::string("/wrong.json")}) {
    EXPECT_THAT(Get(path), StartsWith("HTTP/1.1 404")) << path;
  }

  // Silent sockets don't stay.
  char byte = 0;
  asio::error_code error;
  silent.front().non_blocking(true);
  network_.RunUntil(
      [&] { return silent.front().read_some(asio::buffer(&byte, 1), error), error != asio::error::would_block; });
  EXPECT_EQ(error, asio::error::eof);
}

TEST_F(NetworkThreadsTest, DownloadsThatStandStillMakeRoomForOthers) {
  AllowManySockets();
  const std::string large = "GET " + GetContentRoot(NewPlayer().Last<dtos::account::LoggedIn>()) + "large.csv";
  std::vector<asio::ip::tcp::socket> stalled;
  const auto stall = [&](int count) {
    for (int i = 0; i < count; ++i) {
      stalled.push_back(network_.OpenSocket(HttpPort(), "127.0.0.2"));
      asio::write(stalled.back(), asio::buffer(large + " HTTP/1.1\r\n\r\n"));
    }
    char byte = 0;
    asio::read(stalled.back(), asio::buffer(&byte, 1));  // so that the server has seen them all
  };
  // Two clients on slow links, whose requests take longer than it takes the attacker to fill the server.
  asio::ip::tcp::socket elsewhere = network_.OpenSocket(HttpPort());
  stall(MORE_THAN_ARE_KEPT);
  asio::ip::tcp::socket besideThem = network_.OpenSocket(HttpPort(), "127.0.0.2");
  stall(100);
  for (asio::ip::tcp::socket* socket : {&elsewhere, &besideThem}) {
    EXPECT_THAT(Exchange(*socket, "GET /" + settings_.AccessToken + ".json HTTP/1.1\r\n\r\n"),
                testing::StartsWith("HTTP/1.1 200"));
  }
}

TEST_F(NetworkThreadsTest, AFloodOfRequestsForProfilesDoesntPileUp) {
  const auto login = NewPlayer().Last<dtos::account::LoggedIn>();
  const std::string path = login.profileurl().substr(login.profileurl().find('/')) + "/" + login.playerid() + ".json";
  server_.WithGameServer([](GameServer& game) {
    game.Pool().CountWork("127.0.0.2", game.SteadyNow() - std::chrono::seconds(10));  // it has to wait as long now
  });
  const std::string request = "GET " + path + " HTTP/1.1\r\n\r\n";
  std::vector<asio::ip::tcp::socket> flood;
  for (int i = 0; i < 150; ++i) {
    flood.push_back(network_.OpenSocket(HttpPort(), "127.0.0.2"));
    asio::write(flood.back(), asio::buffer(request));
  }
  asio::ip::tcp::socket last = network_.OpenSocket(HttpPort(), "127.0.0.2");
  EXPECT_THAT(Exchange(last, request), testing::StartsWith("HTTP/1.1 404"));
  EXPECT_EQ(flood.front().available(), 0);
  EXPECT_THAT(Get(path), testing::StartsWith("HTTP/1.1 200"));
}

TEST(ServerFiles, NameTheOneThatIsDamagedWithoutQuotingAKey) {
  const TemporaryFolder folder;
  const std::filesystem::path keys = folder.Path() / "keys.json";
  LoadOrMakeKeys(keys);
  const std::string intact = ReadFile(keys);
  std::string flipped = intact;
  flipped[intact.size() / 2] ^= 1;
  for (const std::string& damaged : {std::string(), intact.substr(0, intact.size() / 2), flipped}) {
    WriteFile(keys, damaged);
    EXPECT_THAT([&] { LoadOrMakeKeys(keys); },
                testing::ThrowsMessage<std::runtime_error>(
                    testing::AllOf(testing::StartsWith("[NetworkServer] " + keys.string() + " is damaged. Restore it"),
                                   testing::EndsWith("which all clients need then."))));
  }
  const std::filesystem::path accounts = folder.Write("accounts.sqlite", std::string(5000, 'x'));
  EXPECT_THAT([&] { Database database(accounts); },
              testing::ThrowsMessage<DatabaseError>(testing::HasSubstr(accounts.string())));
}

/// The server's program, which is killed when this is destroyed.
class ServerProcess {
 public:
  explicit ServerProcess(const ServerFolder& folder) {
    const std::string program =
        std::filesystem::read_symlink("/proc/self/exe").parent_path() / "../server/siege_server";
    const std::string content = folder.Content();
    const std::string data = folder.Data();
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0 || (id_ = fork()) < 0) throw std::runtime_error("Can't start a process");
    if (id_ == 0) {
      prctl(PR_SET_PDEATHSIG, SIGKILL);
      dup2(ends[1], STDOUT_FILENO);
      execl(program.c_str(), program.c_str(), content.c_str(), data.c_str(), "--port", "0", "--relay-port", "0",
            "--http-port", "0", nullptr);
      _exit(127);
    }
    close(ends[1]);
    output_ = ends[0];
  }
  ServerProcess(const ServerProcess&) = delete;
  ServerProcess& operator=(const ServerProcess&) = delete;
  ~ServerProcess() {
    if (id_ > 0) Stop(SIGKILL);
    close(output_);
  }

  /// False if the program has ended instead.
  bool AwaitReady() const {
    char first = 0;
    return read(output_, &first, 1) == 1;
  }

  /// Returns the status that `waitpid` gives.
  int Stop(int signal) {
    int status = 0;
    kill(id_, signal);
    waitpid(std::exchange(id_, 0), &status, 0);
    return status;
  }

 private:
  pid_t id_ = 0;
  int output_ = -1;
};

TEST(ProgramTest, OpenClientsFindARestartedServerAtItsOldPorts) {
  const ServerFolder folder;
  NetworkOptions options;
  options.ContentFolder = folder.Content();
  options.DataFolder = folder.Data();
  options.GamePort = options.RelayPort = options.HttpPort = 0;
  options.Address = "127.0.0.3";  // where no other test opens sockets, which might take the ports meanwhile
  std::optional<NetworkServer> server(options);
  const ClientSettings first = server->ForClients();
  const auto getRelayPort = [&] {
    uint16_t port = 0;
    server->WithGameServer([&](GameServer& game) { port = game.Settings().RelayPort; });
    return port;
  };
  const uint16_t firstRelayPort = getRelayPort();
  const auto restart = [&] {
    server.reset();
    return server.emplace(options).ForClients();
  };
  const ClientSettings second = restart();
  EXPECT_EQ(second.GamePort, first.GamePort);
  EXPECT_EQ(second.RoutingHost, first.RoutingHost);
  EXPECT_EQ(getRelayPort(), firstRelayPort);

  server.reset();
  asio::io_context context;
  const asio::ip::tcp::acceptor other(context, {asio::ip::make_address(options.Address), first.GamePort});
  EXPECT_NE(restart().GamePort, first.GamePort);
}

// Where the kills land depends on the machine, but what must hold afterwards doesn't.
TEST(ProgramTest, KilledAtRandomMomentsItKeepsAllThatItAcknowledgedAndNothingTwice) {
  using std::chrono::steady_clock;
  const ServerFolder folder;
  const BattleData data(SmallGame());
  std::mt19937 random(1);
  const auto sleepUpTo = [&](steady_clock::duration most) {
    std::this_thread::sleep_for(most * (random() % 100) / 100);
  };
  for (int i = 0; i < 3; ++i) {
    const ServerProcess starting(folder);  // it makes its keys and its database
    sleepUpTo(std::chrono::milliseconds(40));
  }

  std::optional<ServerProcess> process(std::in_place, folder);
  ASSERT_TRUE(process->AwaitReady());
  const auto readSettings = [&] { return ReadClientSettings(folder.Data() / NetworkServer::CLIENT_SETTINGS_FILE); };
  TlsNetwork network(readSettings());  // the keys have to stay the same
  TestClient client(network.Waiter());
  client.Connect(network.Connect(readSettings().GamePort));
  client.LogIn();

  steady_clock::duration requestTime{};
  for (RewardStream stream; stream.Done() < RewardStream::LENGTH && !HasFailure();) {
    stream.SendNext(data, client);
    const steady_clock::time_point sent = steady_clock::now();
    if (random() % 2 == 0) {
      client.AwaitAck();
      requestTime = steady_clock::now() - sent;
      stream.CheckAcknowledged(client);
      continue;
    }
    sleepUpTo(requestTime * 3 / 2);
    process->Stop(SIGKILL);
    // The acknowledgement may have left in time. Sometimes it is lost on the way.
    if (random() % 2 == 0) client.Disconnect();
    client.AwaitAck();
    const bool wasAcknowledged = client.IsAcknowledged();
    if (wasAcknowledged) stream.CheckAcknowledged(client);

    ASSERT_TRUE(process.emplace(folder).AwaitReady());
    client.Connect(network.Connect(readSettings().GamePort));
    client.LogIn();
    stream.CheckLogin(client);
    if (wasAcknowledged) continue;
    client.AskAgain();
    stream.CheckAcknowledged(client);
  }
  EXPECT_EQ(process->Stop(SIGTERM), 0);
}

}  // namespace
}  // namespace game::server
