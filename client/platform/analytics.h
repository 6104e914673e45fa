#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/signal.h"
#include "engine/device/reporting_services.h"

/// The client's one door to the crash reporter. Events for our own server go through `AnalyticsService`.
/// All of this leaves the device with a crash report, so it must never be given a token, a code or a key.
namespace game::Analytics {

inline constexpr size_t MAX_LOG_COUNT = 50;

/// Adds a line to the crash report's log, after the seconds since the start.
void Log(std::string_view message);
/// The latest lines, oldest first.
std::vector<std::string> GetLogs();

/// After every login. Both are also stored on the device, for customer support.
void SetUserIdentifier(const std::string& id);
void SetUserName(const std::string& name);
/// Those of the last login, which may have been in an earlier run.
std::string CachedPlayerID();
std::string CachedUserName();

void SetKeyValue(const std::string& key, const std::string& value);
void StartLevel(const std::string& levelName, const ReportProperties& parameters);
void EndLevel(const std::string& levelName, double score, bool success, const ReportProperties& parameters);
/// The crash reporter has no such entry, so this does nothing.
inline void ViewContent([[maybe_unused]] std::string_view id) {}
/// For a purchase that the server has validated.
void LogPurchase(const StoreProduct& product);

// For the install attribution, which lies in a later library.

Signal<const std::string& /*id*/>& UserIdentified();
Signal<const StoreProduct&>& PurchaseLogged();

}  // namespace game::Analytics
