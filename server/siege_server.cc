// The game server, the match relay and the content host, in one process.
#include <fmt/format.h>
#include <signal.h>
#include <sys/resource.h>

#include <chrono>
#include <cstdio>
#include <string>
#include <utility>
#include <vector>

#include "base/command_line.h"
#include "server/game_server.h"
#include "server/inventory.h"
#include "server/network/network_server.h"

namespace game::server {
namespace {

constexpr const char* HELP = R"(Usage: siege_server CONTENT DATA [OPTIONS]

Serves the built content in the folder CONTENT, and keeps keys and accounts in the folder DATA. Prints a line when it is
ready; DATA/client.json then holds what clients need. SIGINT and SIGTERM stop it. SIGUSR1 announces maintenance.
On the loopback address there is also DATA/tester.json. A player who comes with that is a tester until they come without.

  --address ADDRESS         to listen on; the loopback address by default
  --host NAME               under which clients reach the server; the address by default
  --port NUMBER             of the game server (6555); for all ports, 0 picks a free one
  --relay-port NUMBER       of the match relay (6556)
  --http-port NUMBER        of the routing document, the content and the players' profiles (6557)
  --bot-delay SECONDS       how long a player waits for an opponent before a bot comes (10)
  --paid-after SECONDS      how long a ranked match has to last before a win earns anything (40)
  --maintenance-in MINUTES  from SIGUSR1 until all players are disconnected (15)
  --tag PLAYER TAG          gives an account a tag, such as "debug" or "banned"
  --trust-stand-ins         believes the stand-in's platform identities even when not on the loopback address;
                            anybody who reaches the server can then take over the accounts that are linked to one
)";

struct ProgramOptions {
  NetworkOptions Network;
  std::chrono::minutes MaintenanceLead{15};
  std::vector<std::pair<std::string, std::string>> Tags;
};

ProgramOptions ReadOptions(CommandLine arguments) {
  ProgramOptions options;
  NetworkOptions& network = options.Network;
  network.ContentFolder = arguments.Text();
  network.DataFolder = arguments.Text();
  while (arguments.NextOption()) {
    if (arguments.Is("--address")) {
      network.Address = arguments.Text();
    } else if (arguments.Is("--host")) {
      network.Server.Host = arguments.Text();
    } else if (arguments.Is("--port")) {
      network.GamePort = arguments.Number<uint16_t>();
    } else if (arguments.Is("--relay-port")) {
      network.RelayPort = arguments.Number<uint16_t>();
    } else if (arguments.Is("--http-port")) {
      network.HttpPort = arguments.Number<uint16_t>();
    } else if (arguments.Is("--bot-delay")) {
      network.Server.BotDelay = std::chrono::seconds(arguments.Number<uint16_t>());
    } else if (arguments.Is("--paid-after")) {
      network.Server.ShortestPaidMatch = std::chrono::seconds(arguments.Number<uint16_t>());
    } else if (arguments.Is("--maintenance-in")) {
      options.MaintenanceLead = std::chrono::minutes(arguments.Number<uint16_t>());
    } else if (arguments.Is("--tag")) {
      const std::string player = arguments.Text();
      options.Tags.emplace_back(player, arguments.Text());
    } else if (arguments.Is("--trust-stand-ins")) {
      network.Server.TrustStandIns = true;
    } else {
      arguments.RefuseOption();
    }
  }
  return options;
}

void AllowManySockets() {
  rlimit limit{};
  if (getrlimit(RLIMIT_NOFILE, &limit) != 0) return;
  limit.rlim_cur = limit.rlim_max;
  setrlimit(RLIMIT_NOFILE, &limit);
}

void Serve(const ProgramOptions& options) {
  // Blocked before any thread starts, so that only sigwait gets them.
  sigset_t signals;
  sigemptyset(&signals);
  for (const int each : {SIGINT, SIGTERM, SIGUSR1}) sigaddset(&signals, each);
  pthread_sigmask(SIG_BLOCK, &signals, nullptr);
  signal(SIGPIPE, SIG_IGN);  // whoever reads the log may go away
  AllowManySockets();

  NetworkServer server(options.Network);
  for (const auto& tag : options.Tags) {
    const auto addTag = [&](Account& account) {
      if (!HasTag(account, tag.second)) account.add_tags(tag.second);
    };
    server.WithGameServer([&](GameServer& game) { game.EditAccount(tag.first, addTag); });
  }
  fmt::print("Ready at {}\n", server.ForClients().RoutingHost);
  std::fflush(stdout);

  int received = 0;
  while (sigwait(&signals, &received) == 0 && received == SIGUSR1) {
    server.WithGameServer([&](GameServer& game) { game.ScheduleMaintenance(game.Now() + options.MaintenanceLead); });
  }
}

}  // namespace
}  // namespace game::server

int main(int argc, char** argv) {
  using namespace game::server;
  return game::RunProgram(argc, argv, HELP, [](game::CommandLine arguments) { Serve(ReadOptions(arguments)); });
}
