#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>

#include "client/platform/analytics_events.h"
#include "engine/core/object.h"
#include "engine/device/reporting_services.h"

namespace dtos::analytics {
class Event;
class Events;
}  // namespace dtos::analytics

namespace game {

/// Sends the game's own analytics to the game server. Without a connection, an event is dropped with a warning.
///
///     Services::Get<AnalyticsService>().SendEvent(AnalyticsEvents::APP_LOADED, {{"loading_time", "1.250"}});
class AnalyticsService final : public Object {
 public:
  /// Hands a batch to the main connection, and returns false if there is none. The connection lies in a later library,
  /// which replaces this service's factory by one that passes a sender.
  using Sender = std::function<bool(const dtos::analytics::Events& batch)>;

  explicit AnalyticsService(Sender sender = {}) : sender_(std::move(sender)) {}

  void SendEvent(std::string_view name, const ReportProperties& eventProperties = {},
                 const ReportProperties& userProperties = {});
  void SendEvent(const dtos::analytics::Event& event);
  void SendEvent(const dtos::analytics::Events& batch);

  /// Sends nothing if the system doesn't tell how much memory is used.
  void SendMemoryReport(std::string context, ReportProperties eventProperties = {});

 private:
  Sender sender_;
};

}  // namespace game
