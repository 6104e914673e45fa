// What alliances cost the game server's thread, over TLS on the loopback address, with the real game data and 100,000
// accounts in a database on disk. Half of the players are in alliances. The aim is that a search takes less than 1 ms.
#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <time.h>

#include <deque>
#include <string>

#include "schemas/protocol/alliance_chat.pb.h"
#include "schemas/protocol/alliance_search.pb.h"
#include "schemas/protocol/player_search.pb.h"
#include "server/alliances.h"
#include "server/game_server.h"
#include "server/network/network_server.h"
#include "tests/project_folders.h"
#include "tests/server/tls_network.h"
#include "tests/temporary_folder.h"

namespace game::server {
namespace {

constexpr int ACCOUNTS = 100'000;
constexpr int MEMBERS = 30;

/// The server, and a full alliance whose members are all online.
class Town {
 public:
  Town() : server_(MakeOptions()), network_(server_.ForClients()) {
    const std::string alliance = Found("Watchers");
    while (std::ssize(members_) < MEMBERS) {
      TestClient& member = members_.emplace_back(network_.Waiter());
      member.Connect(network_.Connect(server_.ForClients().GamePort));
      member.LogIn();
      Enter(alliance, member.PlayerId, members_.size() == 1);
    }
    AddOthers(members_.front().PlayerId);
  }

  TestClient& Member(size_t number) { return members_[number % members_.size()]; }

  /// The processor time that the game server's thread has used.
  double ServerSeconds() {
    timespec time{};
    server_.WithGameServer([&](GameServer&) { clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time); });
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
  }

 private:
  NetworkOptions MakeOptions() const {
    GameData data = ReadGameDataSources(SourceFolder() / "content");
    NetworkOptions options;
    options.ContentFolder = folder_.Path() / "content";
    options.DataFolder = folder_.Path() / "data";
    options.GamePort = options.RelayPort = options.HttpPort = 0;
    WriteDocuments(options.ContentFolder, data.AllDocuments());
    return options;
  }

  std::string Found(const std::string& name) {
    dtos::alliance::AllianceCreate wish;
    wish.set_name(name);
    wish.set_open(true);
    std::string id;
    server_.WithGameServer([&](GameServer& game) { id = Alliances(game.Db(), game.Now()).Create(wish); });
    return id;
  }
  void Enter(const std::string& alliance, const std::string& player, bool isLeader) {
    server_.WithGameServer([&](GameServer& game) {
      Alliances(game.Db(), game.Now())
          .AddMember(alliance, player, isLeader ? dtos::alliance::LEADER : dtos::alliance::MEMBER);
    });
  }

  /// Copies of one account, in alliances of 20 or in none.
  void AddOthers(const std::string& original) {
    constexpr const char* WORDS[] = {"grim", "red", "old", "brave", "lone", "wild", "swift", "dark", "iron", "high"};
    server_.WithGameServer([&](GameServer& game) {
      Transaction transaction(game.Db());
      const Account pattern = transaction.GetAccount(original);
      Alliances alliances(game.Db(), game.Now());
      std::string alliance;
      for (int i = 0; i < ACCOUNTS; ++i) {
        Account& account = transaction.CreateAccount(fmt::format("{:020}", i));
        const std::string id = account.id();
        account = pattern;
        account.set_id(id);
        account.set_name(fmt::format("{} {}{}", WORDS[i % 10], WORDS[i / 10 % 10], i / 100));
        account.set_rating(i % 2000);
      }
      transaction.Save();
      for (int i = 0; i < ACCOUNTS / 2; ++i) {
        if (i % 20 == 0) {
          dtos::alliance::AllianceCreate wish;
          wish.set_name(fmt::format("{} band {}", WORDS[i / 20 % 10], i / 20));
          wish.set_open(i % 60 == 0);
          alliance = alliances.Create(wish);
        }
        alliances.AddMember(alliance, fmt::format("{:020}", i),
                            i % 20 == 0 ? dtos::alliance::LEADER : dtos::alliance::MEMBER);
      }
      transaction.Commit();
    });
  }

  TemporaryFolder folder_;
  NetworkServer server_;
  TlsNetwork network_;
  std::deque<TestClient> members_;
};

Town& SharedTown() {
  static Town town;
  return town;
}

/// Measures the server's thread, not the time until the answer is there.
template <class Ask>
void Measure(benchmark::State& state, const Ask& ask) {
  Town& town = SharedTown();
  size_t count = 0;
  for (auto _ : state) {
    const double start = town.ServerSeconds();
    for (int i = 0; i < MEMBERS; ++i) ask(town.Member(count++));
    state.SetIterationTime((town.ServerSeconds() - start) / MEMBERS);
  }
}

void PlayerSearch(benchmark::State& state, const char* text) {
  dtos::search::SearchPlayers wish;
  wish.set_query(text);
  Measure(state, [&](TestClient& member) { member.Ask(msgtypes::SearchPlayers, wish); });
}
BENCHMARK_CAPTURE(PlayerSearch, of_one_letter, "g")->UseManualTime()->Unit(benchmark::kMicrosecond)->Iterations(20);
BENCHMARK_CAPTURE(PlayerSearch, of_nobody, "zzz")->UseManualTime()->Unit(benchmark::kMicrosecond)->Iterations(20);

void AllianceSearch(benchmark::State& state, const char* text) {
  dtos::alliancesearch::Search wish;
  wish.set_query(text);
  Measure(state, [&](TestClient& member) { member.Ask(msgtypes::AllianceSearch, wish); });
}
BENCHMARK_CAPTURE(AllianceSearch, of_any, "")->UseManualTime()->Unit(benchmark::kMicrosecond)->Iterations(20);
BENCHMARK_CAPTURE(AllianceSearch, of_a_name, "red b")->UseManualTime()->Unit(benchmark::kMicrosecond)->Iterations(20);

/// A member may write five lines in ten seconds.
void ChatLineToAllMembers(benchmark::State& state) {
  dtos::alliancemessaging::ChatMsg line;
  line.set_msg("To the walls! They come from the north, and they have ladders.");
  line.set_sendid("01234567-89ab-cdef-0123-456789abcdef");
  Measure(state, [&](TestClient& member) {
    member.Ask(msgtypes::AllianceSendChat, line);
    if (!member.Has(msgtypes::AllianceSendChatSuccess)) state.SkipWithError("A line was refused");
  });
}
BENCHMARK(ChatLineToAllMembers)->UseManualTime()->Unit(benchmark::kMicrosecond)->Iterations(5);

}  // namespace
}  // namespace game::server
