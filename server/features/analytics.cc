// The client's analytics events go into the log.
#include <algorithm>

#include "base/log.h"
#include "schemas/protocol/analytics.pb.h"
#include "server/game_server.h"

namespace game::server {
namespace {

constexpr int MAX_LOGGED_EVENTS = 500;  // of one batch

void LogEvents(Request& request, const dtos::analytics::Events& batch) {
  for (int i = 0; i < std::min(batch.events_size(), MAX_LOGGED_EVENTS); ++i) {
    // As JSON, so that a client can't forge a line with a line break.
    Log::Info("[Analytics] {} {:.2000}", request.From().PlayerId, ToLogText(batch.events(i)));
  }
}

}  // namespace

void AddAnalytics(Features& features, GameServer&) { features.Handle(msgtypes::SendAnalyticsEvent, LogEvents); }

}  // namespace game::server
