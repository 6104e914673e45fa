#include "server/network/network_server.h"

#include <fmt/format.h>

#include <algorithm>
#include <asio/post.hpp>
#include <future>
#include <map>
#include <optional>
#include <stdexcept>
#include <utility>
#include <vector>

#include "base/log.h"
#include "base/scope_exit.h"
#include "base/text.h"
#include "server/crypto.h"
#include "server/fair_queue.h"
#include "server/game_server.h"
#include "server/match_relay.h"
#include "server/network/accept_tls.h"
#include "server/network/event_loop.h"
#include "server/network/http_host.h"
#include "server/public_profile.h"
#include "transport/certificates.h"

namespace game::server {
namespace {

constexpr std::chrono::milliseconds GAME_TICK_INTERVAL(100);
/// For each address. More would only come from a flood, whose sockets are closed long before it is their turn.
constexpr size_t MAX_DELAYED_PROFILES = 100;
const unsigned WORKER_COUNT = std::max(2u, std::thread::hardware_concurrency() / 2);

NetworkOptions Prepare(NetworkOptions options) {
  const asio::ip::address address = asio::ip::make_address(options.Address);
  if (options.Server.Host.empty()) {
    if (address.is_unspecified()) throw std::invalid_argument("[NetworkServer] Listening everywhere needs a host name");
    options.Server.Host = options.Address;
  }
  if (address.is_loopback()) options.Server.TrustStandIns = true;
  if (std::filesystem::create_directories(options.DataFolder)) {
    std::filesystem::permissions(options.DataFolder, std::filesystem::perms::owner_all);
  }
  return options;
}

struct LastPorts {
  uint16_t Game = 0;
  uint16_t Http = 0;
};

/// Zeros if there was no run before.
LastPorts ReadLastPorts(const std::filesystem::path& clientSettings) {
  if (!std::filesystem::exists(clientSettings)) return {};
  try {
    const ClientSettings last = ReadClientSettings(clientSettings);
    return {last.GamePort, ParseNumber<uint16_t>(Split(last.RoutingHost, ':').back()).value_or(0)};
  } catch (const std::exception& error) {
    Log::Warning("[NetworkServer] {}", error.what());
    return {};
  }
}

/// So the relay, too, is found again after a restart.
uint16_t GetPortAfter(uint16_t port) { return static_cast<uint16_t>(port + 1); }

UtcTime SteadyNow() {
  return UtcTime(std::chrono::duration_cast<UtcTime::duration>(std::chrono::steady_clock::now().time_since_epoch()));
}

}  // namespace

class NetworkServer::Parts final : private IExecutor {
 public:
  explicit Parts(NetworkOptions options)
      : options_(Prepare(std::move(options))),
        database_(options_.DataFolder / "accounts.sqlite"),  // first, because it locks other servers out of the folder
        keys_(LoadOrMakeKeys(options_.DataFolder / "keys.json")),
        data_(ReadGameData(options_.ContentFolder)),
        content_(ReadContentFiles(options_.ContentFolder), keys_.AccessToken, options_.Server.Host),
        tls_(asio::ssl::context::tls_server),
        lastPorts_(ReadLastPorts(options_.DataFolder / CLIENT_SETTINGS_FILE)),
        gameListener_(gameLoop_.Context(), GetEndpoint(options_.GamePort), lastPorts_.Game),
        relayListener_(relayLoop_.Context(), GetEndpoint(options_.RelayPort), GetPortAfter(gameListener_.Port())),
        httpListener_(httpLoop_.Context(), GetEndpoint(options_.HttpPort), lastPorts_.Http),
        forClients_{GetHttpUrl(), keys_.AccessToken, GetCertificate(keys_.ServerBundle), keys_.ClientBundle,
                    gameListener_.Port()},
        relay_(options_.Relay, data_, SteadyNow),
        game_({GetServerSettings(), data_, content_, relay_, database_, *this, std::chrono::system_clock::now,
               SteadyNow, SecureRandomBits}) {
    SetUpTls(tls_.native_handle(), keys_.ServerBundle, GetCertificate(keys_.ClientBundle));
    WriteClientSettings(options_.DataFolder / CLIENT_SETTINGS_FILE, forClients_);
    ClientSettings forTesters = forClients_;
    forTesters.TesterKey = GetTesterKey();
    const std::filesystem::path testerFile = options_.DataFolder / TESTER_SETTINGS_FILE;
    forTesters.TesterKey.empty() ? void(std::filesystem::remove(testerFile))
                                 : WriteClientSettings(testerFile, forTesters);
  }

  ~Parts() override {
    for (EventLoop* loop : {&gameLoop_, &relayLoop_, &httpLoop_}) loop->Stop();
    // The end of a session stops the simulation of its record. The client sends that again after the restart.
    for (Connection& connection : game_.Pool().Connections()) connection.Close();
    game_.Pool().Tick();
    workers_.Stop();
  }

  void Start() {
    gameListener_.Start(AcceptTls(tls_, [this](std::unique_ptr<ILink> link) { game_.Accept(std::move(link)); }));
    relayListener_.Start(AcceptTls(tls_, [this](std::unique_ptr<ILink> link) { relay_.Accept(std::move(link)); }));
    httpListener_.Start(AcceptHttp(content_, [this](const ProfileRequest& request) {
      asio::post(gameLoop_.Context(), [this, request] { AnswerProfile(request); });
    }));
    gameLoop_.Repeat([this] {
      game_.Tick();
      for (const auto& [address, requests] : std::exchange(delayedProfiles_, {})) {
        for (const ProfileRequest& request : requests) AnswerProfile(request);
      }
      return GAME_TICK_INTERVAL;
    });
    relayLoop_.Repeat([this] { return relay_.Tick(); });
    for (EventLoop* loop : {&gameLoop_, &relayLoop_, &httpLoop_}) loop->Start();
    workers_.Start(WORKER_COUNT, EventLoop::Priority::Low);
  }

  const ClientSettings& ForClients() const { return forClients_; }

  void WithGameServer(const std::function<void(GameServer&)>& action) {
    const auto task = std::make_shared<std::packaged_task<void()>>([&] { action(game_); });
    std::future<void> done = task->get_future();
    asio::post(gameLoop_.Context(), [task] { (*task)(); });
    done.get();
  }

 private:
  void Run(const std::string& address, Work work) override {
    work_.Add({address, std::move(work)});
    asio::post(workers_.Context(), [this] { RunNextWork(); });
  }
  // Work is under way until its completion has run. So a flood of quick work can't fill the game server's thread
  // either.
  void RunNextWork() {
    const std::optional<FairQueue::Job> job = work_.Take();
    if (!job) return;
    asio::post(gameLoop_.Context(), [this, address = job->Client, completion = job->Work()] {
      const ScopeExit next([&] {
        work_.Finish(address);
        asio::post(workers_.Context(), [this] { RunNextWork(); });
      });
      completion();
    });
  }

  // The accounts belong to the game server's thread. Like a message, a request waits while its address keeps that busy.
  // If too many wait there, it gets no profile.
  void AnswerProfile(const ProfileRequest& request) {
    std::optional<std::string> profile;
    if (game_.Pool().MayWorkFor(request.Address)) {
      profile = game_.GetPublicProfile(request.Address, request.PlayerId);
    } else if (auto& delayed = delayedProfiles_[request.Address]; delayed.size() < MAX_DELAYED_PROFILES) {
      return delayed.push_back(request);
    }
    asio::post(httpLoop_.Context(), [answer = request.Answer, profile] { answer(profile); });
  }

  asio::ip::tcp::endpoint GetEndpoint(uint16_t port) const { return {asio::ip::make_address(options_.Address), port}; }

  std::string GetHttpAuthority() const {
    const std::string& host = options_.Server.Host;
    const bool isIpv6 = host.find(':') != std::string::npos;
    return fmt::format("{}:{}", isIpv6 ? "[" + host + "]" : host, httpListener_.Port());
  }
  std::string GetHttpUrl() const { return "http://" + GetHttpAuthority(); }

  /// Stays the same from one run to the next. Only those who can read the server's keys know it.
  std::string GetTesterKey() const {
    if (!asio::ip::make_address(options_.Address).is_loopback()) return "";
    return Digest("tester " + keys_.ServerBundle);
  }

  ServerSettings GetServerSettings() const {
    ServerSettings settings = options_.Server;
    settings.TesterKey = GetTesterKey();
    settings.RelayPort = relayListener_.Port();
    settings.MatchFolder = options_.DataFolder / "matches";
    settings.AssetsRoot = GetHttpUrl() + std::string(ContentHost::ASSETS_PATH);
    settings.ProfileUrl = GetHttpAuthority() + std::string(PROFILES_PATH);
    return settings;
  }

  NetworkOptions options_;
  Database database_;
  Keys keys_;
  BattleData data_;
  ContentHost content_;
  asio::ssl::context tls_;
  // The loops outlive everything that has sockets or timers on them.
  EventLoop gameLoop_;
  EventLoop relayLoop_;
  EventLoop httpLoop_;
  EventLoop workers_;
  FairQueue work_{WORKER_COUNT - 1};  // so that one address can't occupy all workers
  LastPorts lastPorts_;
  Listener gameListener_;
  Listener relayListener_;
  Listener httpListener_;
  ClientSettings forClients_;
  MatchRelay relay_;
  GameServer game_;
  std::map<std::string, std::vector<ProfileRequest>> delayedProfiles_;  // by address; for the game server's thread
};

NetworkServer::NetworkServer(NetworkOptions options) : parts_(std::make_unique<Parts>(std::move(options))) {
  parts_->Start();
}

NetworkServer::~NetworkServer() = default;

const ClientSettings& NetworkServer::ForClients() const { return parts_->ForClients(); }

void NetworkServer::WithGameServer(const std::function<void(GameServer&)>& action) { parts_->WithGameServer(action); }

}  // namespace game::server
