// The whole server inside a test: on the test's clock, without threads, behind links in memory. The same seed and the
// same calls give the same run.
//
// A client under test takes its links from `Connect`, gets its HTTP answers from `Get`, and calls `Step` once in each
// of its frames. Destroy the links before this object.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <random>
#include <string>
#include <utility>
#include <vector>

#include "base/log.h"
#include "protocol/routing.h"
#include "protocol/wealth.h"
#include "server/game_server.h"
#include "server/match_relay.h"
#include "server/public_profile.h"
#include "simulation/entities/any_utils.h"
#include "tests/server/memory_network.h"
#include "tests/temporary_folder.h"

namespace game {

inline void PrintTo(const Wealth& wealth, std::ostream* stream) {
  *stream << wealth.Gold << " gold, " << wealth.Gems << " gems";
}

}  // namespace game

namespace game::server {

class TestServer final : private IExecutor {
 public:
  static constexpr const char* HOST = "game.test";
  static constexpr uint16_t RELAY_PORT = DEFAULT_PORT + 1;
  static constexpr const char* ROUTING_HOST = "http://content.test";
  static constexpr const char* ACCESS_TOKEN = "TestAccessToken";
  static constexpr const char* TESTER_KEY = "TestTesterKey";
  static constexpr std::chrono::milliseconds STEP{25};

  explicit TestServer(GameData data, uint64_t seed = 1) : random_(seed), network_(now_, seed) {
    for (const Document& document : data.AllDocuments())
      Files[document.FileName()] = ProtoUtils::ToBytes(*document.Content);
    data_ = std::make_unique<BattleData>(std::move(data));
    Settings.Host = HOST;
    Settings.RelayPort = RELAY_PORT;
    Settings.AssetsRoot = ROUTING_HOST + std::string(ContentHost::ASSETS_PATH);
    Settings.ProfileUrl = std::string(ROUTING_HOST).substr(sizeof("http://") - 1) + std::string(PROFILES_PATH);
    Settings.TrustStandIns = true;
    Settings.TesterKey = TESTER_KEY;
    Settings.MatchFolder = matchFolder_.Path();
    Settings.ShortestPaidMatch = {};  // the quickest way to a result is to give up at once
    Restart();
  }

  // Changes to these apply from the next `Restart`.
  ServerSettings Settings;
  RelaySettings SettingsOfRelay;
  ContentFiles Files;

  /// While this is set, slow work such as validation waits.
  bool HoldsWork = false;
  /// What the server has logged.
  std::vector<std::pair<LogType, std::string>> LogLines;

  /// Like a crash: all links break, and only what was stored is left.
  void Stop() {
    network_.CutAll();
    work_.clear();
    game_.reset();
    relay_.reset();
    content_.reset();
  }
  void Restart() {
    Stop();
    const Clock clock = [this] { return now_; };
    const Clock wallClock = [this] { return now_ + leap_; };
    content_ = std::make_unique<ContentHost>(Files, ACCESS_TOKEN, HOST);
    relay_ = std::make_unique<MatchRelay>(SettingsOfRelay, *data_, clock);
    game_ = std::make_unique<GameServer>(GameServer::Dependencies{Settings, *data_, *content_, *relay_, database_,
                                                                  *this, wallClock, clock, std::ref(random_)});
  }

  // ---- The way in

  /// Returns null if nothing listens on the port. `LastWire` gives the means to disturb this link.
  std::unique_ptr<ILink> Connect(uint16_t port = DEFAULT_PORT, const std::string& address = "client") {
    if (!game_ || (port != DEFAULT_PORT && port != RELAY_PORT)) return nullptr;
    MemoryNetwork::Ends ends = network_.Connect(address);
    lastWire_ = ends.Between;
    const LogRedirect capture = CaptureLog();
    port == RELAY_PORT ? relay_->Accept(std::move(ends.Server)) : game_->Accept(std::move(ends.Server));
    return std::move(ends.Client);
  }
  std::shared_ptr<Wire> LastWire() const { return lastWire_; }
  MemoryNetwork& Network() { return network_; }

  /// The body of an HTTP GET, or nullopt if it fails.
  std::optional<std::string> Get(std::string_view url) const {
    if (!content_ || !url.starts_with(ROUTING_HOST)) return std::nullopt;
    url.remove_prefix(std::string_view(ROUTING_HOST).size());
    if (const auto owner = GetProfileOwner(url))
      return game_ ? game_->GetPublicProfile("client", *owner) : std::nullopt;
    return std::optional<std::string>(content_->Get(url.substr(0, url.find('?'))));
  }

  // ---- Time

  UtcTime Now() const { return now_; }
  /// Sets the system's clock to another time. The network and `Now` don't care.
  void Leap(UtcTime::duration difference) { leap_ += difference; }

  /// Lets the time pass at once, then delivers what is due and gives the server one turn.
  void Step(UtcTime::duration time = STEP) {
    const LogRedirect capture = CaptureLog();
    now_ += time;
    network_.Deliver();
    if (!game_) return;
    game_->Tick();
    relay_->Tick();
    if (HoldsWork) return;
    for (const Work& work : std::exchange(work_, {})) work()();
  }
  /// Steps until the condition holds. Returns false if it doesn't within the limit.
  bool RunUntil(const std::function<bool()>& isDone, UtcTime::duration limit = std::chrono::seconds(60)) {
    for (const UtcTime end = now_ + limit; !isDone(); Step()) {
      if (now_ >= end) return false;
    }
    return true;
  }
  void RunFor(UtcTime::duration time) {
    RunUntil([] { return false; }, time);
  }

  // ---- The inside

  GameServer& Game() { return *game_; }
  MatchRelay& Relay() { return *relay_; }
  const BattleData& Data() const { return *data_; }
  /// What a stopped server leaves behind.
  Database& Disk() { return database_; }
  Account GetAccount(const std::string& playerId) { return Transaction(database_).GetAccount(playerId); }

 private:
  void Run(const std::string&, Work work) override { work_.push_back(std::move(work)); }

  LogRedirect CaptureLog() {
    return LogRedirect([this](LogType type, const std::string& text) { LogLines.emplace_back(type, text); });
  }

  UtcTime now_ = FromEpochSeconds(1'800'000'000);  // a Friday morning
  UtcTime::duration leap_{};
  std::mt19937_64 random_;
  MemoryNetwork network_;
  std::shared_ptr<Wire> lastWire_;
  std::unique_ptr<BattleData> data_;
  Database database_{":memory:"};
  TemporaryFolder matchFolder_;
  std::deque<Work> work_;
  std::unique_ptr<ContentHost> content_;
  std::unique_ptr<MatchRelay> relay_;
  std::unique_ptr<GameServer> game_;
};

}  // namespace game::server
