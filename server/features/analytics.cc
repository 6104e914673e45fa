// The client's analytics events go into the log.
#include <fmt/format.h>

#include <chrono>
#include <memory>
#include <string>
#include <unordered_map>

#include "base/log.h"
#include "schemas/protocol/analytics.pb.h"
#include "server/game_server.h"

namespace game::server {
namespace {

// Events beyond these limits are dropped. One can be two bytes long, and still costs a line. Accounts are free, so a
// limit for each isn't enough; but many phones can share an address.
constexpr std::chrono::seconds LOGGING_PERIOD(10);
constexpr int MAX_EVENTS_OF_PLAYER = 500;
constexpr size_t MAX_BYTES_OF_ADDRESS = 500'000;

class AnalyticsLog {
 public:
  void LogEvents(Request& request, const dtos::analytics::Events& batch) {
    const UtcTime now = request.Server().SteadyNow();
    if (now - periodStart_ >= LOGGING_PERIOD) {
      periodStart_ = now;
      eventsOfPlayers_.clear();
      bytesOfAddresses_.clear();
    }
    int& events = eventsOfPlayers_[request.From().PlayerId];
    size_t& bytes = bytesOfAddresses_[request.From().Address];
    for (const dtos::analytics::Event& event : batch.events()) {
      if (events == MAX_EVENTS_OF_PLAYER || bytes >= MAX_BYTES_OF_ADDRESS) return;
      // As JSON, so that a client can't forge a line with a line break.
      const std::string line = fmt::format("[Analytics] {} {:.2000}", request.From().PlayerId, ToLogText(event));
      Log::Write(LogType::Log, line);
      ++events;
      bytes += line.size();
    }
  }

 private:
  UtcTime periodStart_;
  std::unordered_map<std::string, int> eventsOfPlayers_;      // in this period, by player id
  std::unordered_map<std::string, size_t> bytesOfAddresses_;  // in this period
};

}  // namespace

void AddAnalytics(Features& features, GameServer&) {
  features.Handle(msgtypes::SendAnalyticsEvent, std::make_shared<AnalyticsLog>(), &AnalyticsLog::LogEvents);
}

}  // namespace game::server
