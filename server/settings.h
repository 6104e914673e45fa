#pragma once

#include <chrono>
#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <string>

namespace game::server {

/// What the connections of one port may cost. A client that breaks a limit is disconnected.
struct ConnectionLimits {
  size_t MaxConnections = 4096;
  std::chrono::seconds LoginTimeout{15};
  std::chrono::seconds IdleTimeout{120};  // clients ping every 20 seconds

  // In bytes.
  size_t MaxLoginSize = 8 << 10;
  size_t MaxMessageSize = 6 << 20;  // fits the record of the largest match that the relay allows
  size_t MaxUnsent = 128 << 10;
  size_t MaxBuffered = 64 << 20;  // the large unhandled messages of all connections together

  // Faster messages aren't refused; they wait.
  int32_t MessagesPerSecond = 100;
  int32_t MessageBurst = 200;
};

struct RelaySettings {
  ConnectionLimits Limits{.MaxMessageSize = 32 << 10};
  std::chrono::seconds StartTimeout{30};     // for all players to log in, and once more for them to get ready
  std::chrono::seconds AbsenceTimeout{130};  // a little longer than a client keeps trying to reconnect
};

struct ServerSettings {
  // The addresses that clients are given.
  std::string Host;
  uint16_t RelayPort = 0;
  std::string AssetsRoot;  // ends with a slash
  std::string ProfileUrl;  // has no scheme, and no slash at the end

  ConnectionLimits Limits;
  // From one address, which a whole school or mobile network may share. An account can take up 40 KB on the disk for
  // ever. A player who fights for an hour leaves 200 KB of analytics in the log.
  size_t MaxRegistrationsPerHour = 1000;
  size_t MaxAnalyticsPerDay = 200'000'000;  // in bytes

  std::chrono::seconds BotDelay{10};  // without an opponent
  // Two players are matched if their ratings differ by no more than this, which grows while one of them waits.
  int32_t RatingWindow = 100;
  int32_t RatingWindowPerSecond = 50;
  std::filesystem::path MatchFolder;  // keeps the ranked matches that are being played
  size_t MaxMatches = 1000;
  /// A match counts until it is rated. Abandoning one takes a moment, but the server then has to simulate all of it.
  size_t MaxMatchesPerPlayer = 3;
  /// A ranked match that ends sooner pays its winner nothing, or two accounts of one player could take turns at giving
  /// up. The quickest honest win takes 30 seconds, in an arena where an empty field is lost after that time.
  std::chrono::seconds ShortestPaidMatch{29};

  /// Whoever logs in with this key is a tester until the next login without it. Nobody is if it is empty.
  std::string TesterKey;
  /// Whether to believe the identities and receipts of the client's stand-ins for platforms. Anybody can forge those.
  bool TrustStandIns = false;
};

}  // namespace game::server
