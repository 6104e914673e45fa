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
constexpr std::chrono::seconds PERIOD_OF_PLAYERS(10);
constexpr int MAX_EVENTS_OF_PLAYER = 500;
constexpr std::chrono::hours PERIOD_OF_ADDRESSES(24);

class AnalyticsLog {
 public:
  void LogEvents(Request& request, const dtos::analytics::Events& batch) {
    const UtcTime now = request.Server().SteadyNow();
    if (now - playersCountedFrom_ >= PERIOD_OF_PLAYERS) {
      playersCountedFrom_ = now;
      eventsOfPlayers_.clear();
    }
    if (now - addressesCountedFrom_ >= PERIOD_OF_ADDRESSES) {
      addressesCountedFrom_ = now;
      bytesOfAddresses_.clear();
    }
    const size_t maxBytes = request.Server().Settings().MaxAnalyticsPerDay;
    int& events = eventsOfPlayers_[request.From().PlayerId];
    size_t& bytes = bytesOfAddresses_[request.From().Address];
    for (const dtos::analytics::Event& event : batch.events()) {
      if (events == MAX_EVENTS_OF_PLAYER || bytes >= maxBytes) return;
      // As JSON, so that a client can't forge a line with a line break.
      const std::string line = fmt::format("[Analytics] {} {:.2000}", request.From().PlayerId, ToLogText(event));
      Log::Write(LogType::Log, line);
      ++events;
      bytes += line.size();
    }
  }

 private:
  UtcTime playersCountedFrom_;
  UtcTime addressesCountedFrom_;
  std::unordered_map<std::string, int> eventsOfPlayers_;  // by player id
  std::unordered_map<std::string, size_t> bytesOfAddresses_;
};

}  // namespace

void AddAnalytics(Features& features, GameServer&) {
  features.Handle(msgtypes::SendAnalyticsEvent, std::make_shared<AnalyticsLog>(), &AnalyticsLog::LogEvents);
}

}  // namespace game::server
