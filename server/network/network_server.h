#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "protocol/client_settings.h"
#include "protocol/routing.h"
#include "server/network/keys.h"
#include "server/settings.h"

namespace game::server {

class GameServer;

struct NetworkOptions {
  std::filesystem::path ContentFolder;  // the built content
  std::filesystem::path DataFolder;     // for the keys, the database and the client's settings; created if missing
  std::string Address = "127.0.0.1";    // to listen on
  // 0 picks a free port. The ports stay the same from one run to the next, unless somebody else has taken them
  // meanwhile, so that clients which are still running find the server again.
  uint16_t GamePort = DEFAULT_PORT;
  uint16_t RelayPort = DEFAULT_PORT + 1;
  uint16_t HttpPort = DEFAULT_PORT + 2;

  /// The relay port and the assets root are filled in, and so is an empty host. On a loopback address, stand-in
  /// identities are always trusted, and there is a key for testers. On any other, there is none.
  ServerSettings Server;
  RelaySettings Relay;
};

/// The whole server on real sockets. The game server, the relay and the content host each get a thread, and validation
/// gets half of the cores at a low priority, and at least two threads.
class NetworkServer {
 public:
  /// In the data folder. It is written once all ports are open.
  static constexpr const char* CLIENT_SETTINGS_FILE = "client.json";
  /// Beside it, only on a loopback address: the same for testers.
  static constexpr const char* TESTER_SETTINGS_FILE = "tester.json";

  /// Returns when the server is running. Throws if it can't start, for example because the data folder is in use.
  explicit NetworkServer(NetworkOptions options);
  ~NetworkServer();

  const ClientSettings& ForClients() const;
  /// Runs the action on the game server's thread, waits for it, and passes on what it throws.
  void WithGameServer(const std::function<void(GameServer&)>& action);

 private:
  class Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace game::server
