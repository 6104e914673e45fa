// How late the relay's frames reach their players, over TLS on the loopback address, with the real game data and the
// database on disk: 1,000 players are logged in, and 400 of them drag a finger through 200 matches.
// The aim is that 99 % of the frames are less than 10 ms late, also while records are validated.
// And how long requests wait while the players are told of an event.
#include <benchmark/benchmark.h>
#include <fmt/chrono.h>
#include <sys/resource.h>

#include <algorithm>
#include <chrono>
#include <deque>
#include <utility>
#include <vector>

#include "server/game_server.h"
#include "server/network/network_server.h"
#include "server/referee.h"
#include "simulation/match/game_input.h"
#include "simulation/math/stored_fixed.h"
#include "tests/project_folders.h"
#include "tests/server/tls_network.h"
#include "tests/temporary_folder.h"

namespace game::server {
namespace {

constexpr size_t PLAYERS = 1000;
constexpr size_t MATCHES = 200;
constexpr std::chrono::seconds MEASURED_TIME(15);

double SecondsNow() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

class Load {
 public:
  /// An event begins after `untilEvent`, and no other one runs.
  explicit Load(std::chrono::seconds untilEvent = std::chrono::hours(1))
      : data_(ReadContent(untilEvent)), server_(MakeOptions()), network_(server_.ForClients()) {
    while (players_.size() < PLAYERS) {
      TestClient& player = players_.emplace_back(network_.Waiter());
      player.Connect(network_.Connect(server_.ForClients().GamePort));
      player.LogIn();
    }
  }

  /// They start one after another, so their frames are spread over time as real ones are.
  void StartMatches() {
    for (size_t i = 0; i < 2 * MATCHES; ++i) {
      server_.WithGameServer([&](GameServer& game) {
        game.EditAccount(players_[i].PlayerId, [](Account& account) { account.add_progress()->set_siegeswon(1000); });
      });
      players_[i].Ask(msgtypes::PvPMatchmake, dtos::matchmake::PvPMatchmake());
    }
    for (size_t i = 0; i < 2 * MATCHES; ++i) JoinRelay(players_[i]);
    network_.RunUntil([&] { return std::ranges::all_of(relays_, [](auto& each) { return !each.Frames.empty(); }); });
  }

  /// That many players submit a record again as soon as their last one is answered.
  void StartValidating(size_t submitters) {
    for (size_t i = PLAYERS - submitters; i < PLAYERS; ++i) {
      TestClient& player = players_[i];
      const std::string record = ProtoUtils::ToBytes(MakeRecord(player));
      player.OnMessage = [this, &player, record](const NetworkMessage& message) {
        if (message.msgType == msgtypes::GameValidated) ++validated_;
        if (message.msgType == msgtypes::ServiceError) ++refused_;
        if (message.msgType == msgtypes::Ack) player.SendBytes(msgtypes::ValidateGame, record);
      };
      player.SendBytes(msgtypes::ValidateGame, record);
    }
  }

  /// One player asks again and again, until all have heard of the event. Without pauses, the server would make the
  /// address wait, as it does with everybody who keeps its thread busy.
  void MeasureEventStart(benchmark::State& state) {
    size_t informed = 0;
    for (TestClient& player : players_) {
      player.OnMessage = [&informed](const NetworkMessage& message) {
        informed += message.msgType == msgtypes::EventProgress;
      };
    }
    std::vector<double> before, during;  // how many milliseconds each answer took
    const double end = SecondsNow() + 120;
    while (informed < PLAYERS) {
      dtos::account::ClientDataSet change;
      change.set_key("count");
      change.set_value(std::to_string(before.size() + during.size()));
      const double start = SecondsNow();
      if (start > end) return state.SkipWithError("The event began before all were logged in");
      players_[0].Ask(msgtypes::ClientDataSet, change);
      (informed == 0 ? before : during).push_back((SecondsNow() - start) * 1000);
      network_.RunUntil([resume = SecondsNow() + 0.02] { return SecondsNow() >= resume; });
    }
    for (auto& [name, waits] : {std::pair("before", &before), std::pair("during", &during)}) {
      std::ranges::sort(*waits);
      state.counters[fmt::format("{}_ms_p50", name)] = waits->at(waits->size() / 2);
      state.counters[fmt::format("{}_ms_p99", name)] = waits->at(waits->size() * 99 / 100);
      state.counters[fmt::format("{}_ms_max", name)] = waits->back();
    }
  }

  void Measure(benchmark::State& state) {
    for (std::vector<double>& each : starts_) each.clear();
    validated_ = 0;
    network_.RunUntil([] { return false; }, MEASURED_TIME);

    // A frame's arrival implies a time at which the match started. The earliest of these counts as on time.
    std::vector<double> lateness;
    for (const std::vector<double>& each : starts_) {
      if (each.empty()) return state.SkipWithError("A player got no frames");
      const double earliest = std::ranges::min(each);
      for (const double start : each) lateness.push_back((start - earliest) * 1000);
    }
    if (refused_ > 0 || !std::ranges::all_of(players_, &TestClient::IsConnected) ||
        !std::ranges::all_of(relays_, &TestClient::IsConnected)) {
      return state.SkipWithError("The server refused or dropped somebody");
    }
    std::ranges::sort(lateness);
    state.counters["frames"] = static_cast<double>(lateness.size());
    state.counters["late_ms_p50"] = lateness[lateness.size() / 2];
    state.counters["late_ms_p99"] = lateness[lateness.size() * 99 / 100];
    state.counters["late_ms_max"] = lateness.back();
    state.counters["records_per_s"] = validated_ / static_cast<double>(MEASURED_TIME.count());
  }

 private:
  static GameData ReadContent(std::chrono::seconds untilEvent) {
    GameData data = ReadGameDataSources(SourceFolder() / "content");
    core::ScheduledEvent event = data.scheduledEvents.events(0);
    const auto now = std::chrono::floor<std::chrono::seconds>(std::chrono::system_clock::now());
    event.set_start_datetime(fmt::format("{:%Y-%m-%d %H:%M:%S}", now + untilEvent));
    data.scheduledEvents.Clear();
    *data.scheduledEvents.add_events() = event;
    return data;
  }

  NetworkOptions MakeOptions() const {
    NetworkOptions options;
    options.ContentFolder = folder_.Path() / "content";
    options.DataFolder = folder_.Path() / "data";
    options.GamePort = options.RelayPort = options.HttpPort = 0;
    GameData data = data_.Data();
    WriteDocuments(options.ContentFolder, data.AllDocuments());
    return options;
  }

  void JoinRelay(TestClient& player) {
    player.Await(msgtypes::PvPMatchData);
    TestClient& relay = relays_.emplace_back(network_.Waiter());
    relay.Connect(network_.Connect(static_cast<uint16_t>(player.Last<dtos::matchmake::PvPMatchData>().serverport())));
    const auto frameSeconds = static_cast<double>(ToFixed(data_.Data().game.sframeduration()));
    relay.OnMessage = [&relay, &player, &starts = starts_.emplace_back(), frameSeconds,
                       number = 0](const NetworkMessage& message) mutable {
      if (message.msgType == msgtypes::MultiplayerPlayersConnected) {
        number = FindOwnNumber(message.As<dtos::multiplayer::PlayersConnected>(), player.PlayerId);
        relay.Send(msgtypes::MultiplayerClientReady, dtos::multiplayer::ClientReady());
      } else if (message.msgType == msgtypes::MultiplayerFrame) {
        const int32_t frame = message.As<dtos::multiplayer::MultiplayerFrame>().frame();
        starts.push_back(SecondsNow() - frame * frameSeconds);
        relay.Send(msgtypes::MultiplayerInput, MakeDrag(frame + 1, number));
      }
    };
    relay.Send(msgtypes::MultiplayerLogin, player.MakeRelayLogin(player.AsPlayer()));
    relay.Await(msgtypes::MultiplayerLoggedIn);
  }

  static int32_t FindOwnNumber(const dtos::multiplayer::PlayersConnected& connected, const std::string& playerId) {
    std::vector<core::ZozizPlayer> players;
    for (const std::string& bytes : connected.registerdata()) {
      players.push_back(ParseUntrusted<core::MultiplayerRegister>(bytes).player());
    }
    return GetPlayerNumber(players, playerId);
  }

  static core::MultiplayerInput MakeDrag(int32_t frame, int32_t playerNumber) {
    core::PreviewDeployCommand preview;
    preview.set_sentity("raiders");
    *preview.mutable_sposition() = ToStored(Fixed3(frame % 20, 0, -30));
    core::MultiplayerInput input;
    input.set_frame(frame);
    input.mutable_input()->set_playernumber(playerNumber);
    AddCommand(input.mutable_input(), preview);
    return input;
  }

  /// The first siege, in which the player tries to deploy something twice a second.
  dtos::validation::ValidateGame MakeRecord(const TestClient& player) const {
    dtos::validation::ValidateGame submitted;
    submitted.set_player(player.PlayerId);
    dtos::validation::MatchRecord* record = submitted.mutable_match();
    record->set_version(player.ConfigurationVersion());
    record->set_zozizdataid(data_.Data().campaigns.pvecampaigns(0).difficulties(0).sieges(0).gamedata().uid());
    for (const core::ZozizPlayer& each : AddBots(data_, record->zozizdataid(), "", 0, {player.AsPlayer()})) {
      *record->add_players() = each;
    }
    const core::PlayableArmy& army = record->players(0).army();
    for (int32_t i = 0; i < 500; ++i) {
      core::DeployCommand deploy;
      deploy.set_sentity(army.units(i % army.units_size()).id());
      *deploy.mutable_sposition() = ToStored(Fixed3(i % 20 - 10, 0, -30));
      AddCommand((*record->mutable_input()->mutable_inputframes())[8 * i].add_players(), deploy);
    }
    return submitted;
  }

  TemporaryFolder folder_;
  BattleData data_;
  NetworkServer server_;
  TlsNetwork network_;
  std::deque<TestClient> players_;
  std::deque<TestClient> relays_;
  std::deque<std::vector<double>> starts_;  // for each of the relays
  int validated_ = 0;
  int refused_ = 0;
};

void AllowManySockets() {
  rlimit sockets{};
  getrlimit(RLIMIT_NOFILE, &sockets);
  sockets.rlim_cur = sockets.rlim_max;
  setrlimit(RLIMIT_NOFILE, &sockets);
}

void RelayedFrames(benchmark::State& state) {
  AllowManySockets();
  Load load;
  load.StartMatches();
  load.StartValidating(static_cast<size_t>(state.range(0)));
  for (auto _ : state) load.Measure(state);
}
BENCHMARK(RelayedFrames)
    ->ArgName("submitters")
    ->Arg(0)
    ->Arg(50)
    ->Iterations(1)
    ->UseRealTime()
    ->Unit(benchmark::kSecond);

/// All players are told when an event starts. The aim is that nobody's request waits 10 ms longer for that.
void EventStart(benchmark::State& state) {
  AllowManySockets();
  Load load(std::chrono::seconds(60));
  for (auto _ : state) load.MeasureEventStart(state);
}
BENCHMARK(EventStart)->Iterations(1)->UseRealTime()->Unit(benchmark::kSecond);

}  // namespace
}  // namespace game::server
