// The client's analytics events go into the log.
#include <chrono>
#include <memory>
#include <string>
#include <unordered_map>

#include "base/log.h"
#include "schemas/protocol/analytics.pb.h"
#include "server/game_server.h"

namespace game::server {
namespace {

// An event can be two bytes long, and still costs a line. A player's events beyond this limit are dropped.
constexpr int MAX_LOGGED_EVENTS = 500;
constexpr std::chrono::seconds LOGGING_PERIOD(10);

class AnalyticsLog {
 public:
  void LogEvents(Request& request, const dtos::analytics::Events& batch) {
    const UtcTime now = request.Server().Now();
    if (std::chrono::abs(now - periodStart_) >= LOGGING_PERIOD) {
      periodStart_ = now;
      logged_.clear();
    }
    int& logged = logged_[request.From().PlayerId];
    for (int i = 0; i < batch.events_size() && logged < MAX_LOGGED_EVENTS; ++i, ++logged) {
      // As JSON, so that a client can't forge a line with a line break.
      Log::Info("[Analytics] {} {:.2000}", request.From().PlayerId, ToLogText(batch.events(i)));
    }
  }

 private:
  UtcTime periodStart_;
  std::unordered_map<std::string, int> logged_;  // in this period, by player id
};

}  // namespace

void AddAnalytics(Features& features, GameServer&) {
  features.Handle(msgtypes::SendAnalyticsEvent, std::make_shared<AnalyticsLog>(), &AnalyticsLog::LogEvents);
}

}  // namespace game::server
