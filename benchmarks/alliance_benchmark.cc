// What alliances cost the game server's thread, over TLS on the loopback address, with the real game data and 100,000
// accounts in a database on disk. Half of the players are in alliances. The aim is that a search takes less than 1 ms.
// And how long others wait while many search among 100,000 alliances. The aim is 50 ms in the median, and 200 ms at
// worst.
#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <time.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <deque>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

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

// Builds one server in a temporary folder, fills its database, and measures it through real client
// connections. The benchmarks share a single Town, which is made on first use, so whatever one of
// them adds stays for those that run later. The searches and the chat lines go through Measure,
// which reads the processor clock of the server's thread before and after a round of questions.
// WaitDuringSearches instead takes the wall-clock time that one member waits, while a second
// thread with its own network and clients keeps the server busy.
constexpr int ACCOUNTS = 100'000;
constexpr int MEMBERS = 30;

/// The server, and a full alliance whose members are all online.
class Town {
 public:
  // Members log in before they enter the alliance, because Enter needs their PlayerId. The size is
  // already 1 when the first one enters, which makes that one the leader. The other accounts come
  // last, since they are copied from the first member's.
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

  // Wraps round, so a caller can count on without end: with 30 members, number 31 gives the second
  // one.
  TestClient& Member(size_t number) { return members_[number % members_.size()]; }
  TlsNetwork& Network() { return network_; }
  const ClientSettings& ForClients() const { return server_.ForClients(); }

  /// As an old server has them: most are small and open, and nobody has written there for long.
  void FoundOldAlliances() {
    server_.WithGameServer([&](GameServer& game) {
      Transaction transaction(game.Db());
      // Number 7 becomes "old 7", open, in "NA", and founded 7 minutes ago. The last one is about
      // 69 days old.
      for (size_t i = 0; i < 100'000; ++i) {
        dtos::alliance::AllianceCreate wish;
        wish.set_name(fmt::format("{} {}", std::array{"grim", "red", "old", "salt", "storm"}[i % 5], i));
        wish.set_open(i % 3 != 0);
        wish.set_location(i % 2 == 0 ? "EU" : "NA");
        Alliances(game.Db(), game.Now() - std::chrono::minutes(i)).Create(wish);
      }
      // Gives sizes from 1 to 27 without adding members: id 26 gets 27, and id 27 gets 1. A search
      // for a size of at least 28 therefore finds none of them. Alliances that already have a size
      // keep it.
      game.Db().ExecuteScript("UPDATE alliances SET size = 1 + id % 27 WHERE size = 0");
      transaction.Commit();
    });
  }

  /// The processor time that the game server's thread has used.
  double ServerSeconds() {
    timespec time{};
    // This clock belongs to the thread that reads it, so it must be read inside the callback. Read
    // outside, it would give the time of the benchmark's own thread.
    server_.WithGameServer([&](GameServer&) { clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time); });
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
  }

 private:
  // Runs while server_ is being initialized, so it may use only folder_, which is declared before
  // it. The documents must be written before the server gets the options.
  NetworkOptions MakeOptions() const {
    GameData data = ReadGameDataSources(SourceFolder() / "content");
    NetworkOptions options;
    options.ContentFolder = folder_.Path() / "content";
    options.DataFolder = folder_.Path() / "data";
    // With port 0 the system picks a free port, so clients take the real one from ForClients().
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
      // A copy, not a reference, as accounts are created while it is in use.
      const Account pattern = transaction.GetAccount(original);
      Alliances alliances(game.Db(), game.Now());
      std::string alliance;
      for (int i = 0; i < ACCOUNTS; ++i) {
        Account& account = transaction.CreateAccount(fmt::format("{:020}", i));
        // The assignment below overwrites the whole account, including its id, so the id is kept
        // and put back.
        const std::string id = account.id();
        account = pattern;
        account.set_id(id);
        // The three parts together are different for each i: 1234 gives "lone brave12".
        account.set_name(fmt::format("{} {}{}", WORDS[i % 10], WORDS[i / 10 % 10], i / 100));
        account.set_rating(i % 2000);
      }
      // The accounts are saved before the next loop names them as members, by the same 20-digit
      // text that they were created with.
      transaction.Save();
      for (int i = 0; i < ACCOUNTS / 2; ++i) {
        // Every twentieth player founds the next alliance and leads it, which makes 2,500
        // alliances for the first 50,000 players. Player 20 founds "red band 1", which is closed.
        // One in three is open, such as "brave band 3" of player 60.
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

  // The order of these members matters. The folder must exist before the server is made in it, and
  // the clients must go before the network, the server and the folder do.
  TemporaryFolder folder_;
  NetworkServer server_;
  TlsNetwork network_;
  // A deque, because adding a client at its end leaves references to the earlier ones valid.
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
    // One iteration asks once for each member, so no single player sends many requests in a row.
    // It also spreads the cost of reading the clock over 30 questions.
    for (int i = 0; i < MEMBERS; ++i) ask(town.Member(count++));
    // The time of one question: 0.03 s for the round is reported as 1 ms. The benchmarks that use
    // this need UseManualTime, or this value is ignored.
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

/// Several addresses search for what hardly any alliance has, and never stop. One player asks for something else now
/// and then.
void WaitDuringSearches(benchmark::State& state) {
  constexpr int CLIENTS_OF_ADDRESS = 8;
  Town& town = SharedTown();
  // The function runs once for each argument, but the town is shared, so the old alliances may be
  // added only once. The search benchmarks are registered earlier and by default run without them.
  static std::once_flag once;
  std::call_once(once, [&] { town.FoundOldAlliances(); });
  std::atomic<int> searches = 0;
  // Declared after the counter that it uses. At the end of the function its destructor requests
  // the stop and joins the thread, before the counter is gone.
  const std::jthread searchers([&](const std::stop_token& stop) {
    dtos::alliancesearch::Search wishes[3];
    wishes[0].set_minsize(28);
    wishes[0].set_open(true);
    wishes[0].set_location("EU");
    wishes[1].set_query("s");
    TlsNetwork network(town.ForClients());
    std::deque<TestClient> clients;
    for (int i = 0; i < state.range(0) * CLIENTS_OF_ADDRESS; ++i) {
      TestClient& client = clients.emplace_back(network.Waiter());
      client.Connect(
          network.Connect(town.ForClients().GamePort, fmt::format("127.0.0.{}", 2 + i % state.range(0)).c_str()));
      client.LogIn();
      // Each acknowledgement sends the next search, which keeps the client searching without a
      // timer. It is set after the login, so that acknowledgements of the login don't start
      // searches.
      client.OnMessage = [&client, &searches, wish = wishes[i % 3]](const NetworkMessage& message) {
        if (message.msgType != msgtypes::Ack) return;
        client.Send(msgtypes::AllianceSearch, wish);
        ++searches;
      };
      client.Send(msgtypes::AllianceSearch, wishes[i % 3]);
    }
    network.RunUntil([&] { return stop.stop_requested(); });
  });
  // The condition is never true, so this runs the members' network for the full 5 s, while the
  // searchers connect and log in.
  town.Network().RunUntil([] { return false; }, std::chrono::seconds(5));
  std::vector<double> waits;
  for (auto _ : state) {
    searches = 0;
    for (int i = 0; i < 100; ++i) {
      const auto start = std::chrono::steady_clock::now();
      town.Member(0).Ask(msgtypes::AllianceInfo, dtos::alliance::AllianceInfo());
      waits.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
      // A pause between questions, in which the network goes on running. It is outside the
      // measured wait, and makes an iteration last at least 5 s.
      town.Network().RunUntil([] { return false; }, std::chrono::milliseconds(50));
    }
  }
  std::ranges::sort(waits);
  // Of 100 sorted waits this is the 51st, the upper of the two in the middle.
  state.counters["median_ms"] = waits[waits.size() / 2];
  state.counters["worst_ms"] = waits.back();
  state.counters["searches"] = searches.load();
}
BENCHMARK(WaitDuringSearches)
    ->ArgName("addresses")
    ->Arg(0)
    ->Arg(1)
    ->Arg(4)
    ->Iterations(1)
    ->UseRealTime()
    ->Unit(benchmark::kSecond);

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
// Measure sends one line for each member in an iteration, so five iterations use up exactly the
// five lines that a member may write.
BENCHMARK(ChatLineToAllMembers)->UseManualTime()->Unit(benchmark::kMicrosecond)->Iterations(5);

}  // namespace
}  // namespace game::server
