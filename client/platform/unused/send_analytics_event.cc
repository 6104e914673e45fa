#include "client/platform/unused/send_analytics_event.h"

#include "client/platform/analytics_service.h"
#include "client/platform/current_device.h"
#include "engine/assets/codecs.h"

namespace game {

void SendAnalyticsEvent::Describe(Fields& fields) {
  fields.Add("eventName", eventName_);
  fields.Add("Execute", &SendAnalyticsEvent::Execute);
}

void SendAnalyticsEvent::Execute() {
  if (auto* analytics = GetServiceUnlessClosing<AnalyticsService>()) analytics->SendEvent(eventName_);
}

}  // namespace game
