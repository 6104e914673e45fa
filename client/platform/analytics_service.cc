#include "client/platform/analytics_service.h"

#include "base/log.h"
#include "client/platform/memory_helper.h"
#include "schemas/protocol/analytics.pb.h"

namespace game {

void AnalyticsService::SendEvent(std::string_view name, const ReportProperties& eventProperties,
                                 const ReportProperties& userProperties) {
  dtos::analytics::Event event;
  event.set_name(std::string(name));
  event.mutable_eventproperties()->insert(eventProperties.begin(), eventProperties.end());
  event.mutable_userproperties()->insert(userProperties.begin(), userProperties.end());
  SendEvent(event);
}

void AnalyticsService::SendEvent(const dtos::analytics::Event& event) {
  dtos::analytics::Events batch;
  *batch.add_events() = event;
  SendEvent(batch);
}

void AnalyticsService::SendEvent(const dtos::analytics::Events& batch) {
  if (!sender_ || !sender_(batch)) Log::Warning("[AnalyticsService] Unable to send event: Connection is null");
}

void AnalyticsService::SendMemoryReport(std::string context, ReportProperties eventProperties) {
  const int megabytes = MemoryHelper::GetMemoryMb();
  if (megabytes < 1) return;
  eventProperties["context"] = std::move(context);
  eventProperties["used_memory"] = std::to_string(megabytes);
  SendEvent(AnalyticsEvents::MEMORY_REPORT, eventProperties);
}

}  // namespace game
