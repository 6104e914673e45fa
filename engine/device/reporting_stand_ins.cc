#include "engine/device/reporting_stand_ins.h"

#include <fmt/format.h>

#include <cstdlib>

namespace game {
namespace {

/// "{a=1, b=2}"
std::string FormatProperties(const ReportProperties& properties) {
  std::vector<std::string> entries;
  // The map iterates in key order, so equal properties give equal text, whatever order they were
  // inserted in.
  for (const auto& [key, value] : properties) entries.push_back(key + "=" + value);
  // Doubled braces print as single ones, and the inner `{}` takes the joined entries. Without
  // entries the result is `{}`.
  return fmt::format("{{{}}}", fmt::join(entries, ", "));
}

}  // namespace

void CrashReporterStandIn::Log(const std::string& line) { Record("Log({})", line); }

void CrashReporterStandIn::SetUserId(const std::string& id) { Record("SetUserId({})", id); }

void CrashReporterStandIn::SetUserName(const std::string& name) { Record("SetUserName({})", name); }

void CrashReporterStandIn::SetKeyValue(const std::string& key, const std::string& value) {
  Record("SetKeyValue({}, {})", key, value);
}

void CrashReporterStandIn::StartLevel(const std::string& level, const ReportProperties& properties) {
  Record("StartLevel({}, {})", level, FormatProperties(properties));
}

void CrashReporterStandIn::EndLevel(const std::string& level, double score, bool success,
                                    const ReportProperties& properties) {
  Record("EndLevel({}, {}, {}, {})", level, score, success, FormatProperties(properties));
}

void CrashReporterStandIn::LogPurchase(const StoreProduct& product) {
  // The receipt and the transaction id stay out of the record.
  Record("LogPurchase({}, {}, {})", product.Id, product.Price, product.CurrencyCode);
}

void CrashReporterStandIn::LogEvent(const std::string& name) { Record("LogEvent({})", name); }

void CrashReporterStandIn::RecordException(const std::string& name, const std::string& reason,
                                           const std::string& stackTrace) {
  Record("RecordException({}, {}, {})", name, reason, stackTrace);
}

// Runs no destructors or exit handlers, and unlike the other calls leaves no record.
void CrashReporterStandIn::Crash() { std::abort(); }

// The key's parameter has no name because the key must not be logged.
void AttributionStandIn::Initialize(const std::string& /*developerKey*/, const std::string& appId) {
  Record("Initialize({})", appId);
}

void AttributionStandIn::RequestConversionData() {
  Record("RequestConversionData()");
  // `Works` is read when the answer runs, so it can still be changed after the request. The
  // properties are empty even on success.
  AnswerLater([this] { ConversionDataReceived.Raise(Works, {}); });
}

void AttributionStandIn::SetUserId(const std::string& id) { Record("SetUserId({})", id); }

void AttributionStandIn::SetCurrency(const std::string& currencyCode) { Record("SetCurrency({})", currencyCode); }

void AttributionStandIn::TrackEvent(const std::string& name, const ReportProperties& properties) {
  Record("TrackEvent({}, {})", name, FormatProperties(properties));
}

void SocialStandIn::SelectApp(const std::string& label) { Record("SelectApp({})", label); }

void SocialStandIn::Initialize() {
  Record("Initialize()");
  AnswerLater([this] {
    // Set before raising, so that a handler that asks `IsInitialized` sees the new result. A later
    // attempt that fails resets it to false.
    isInitialized_ = Works;
    InitializeFinished.Raise(isInitialized_);
  });
}

void SocialStandIn::ActivateApp() { Record("ActivateApp()"); }

void SocialStandIn::LogEvent(const std::string& name) { Record("LogEvent({})", name); }

void SocialStandIn::LogPurchase(float price, const std::string& currencyCode, const ReportProperties& properties) {
  Record("LogPurchase({}, {}, {})", price, currencyCode, FormatProperties(properties));
}

void SupportStandIn::Install() { Record("Install()"); }

void SupportStandIn::Login(const std::string& id, const std::string& name) { Record("Login({}, {})", id, name); }

void SupportStandIn::SetUser(const std::string& id, const std::string& name) { Record("SetUser({}, {})", id, name); }

void SupportStandIn::UpdateMetaData(const ReportProperties& metaData, const std::vector<std::string>& tags) {
  Record("UpdateMetaData({}, [{}])", FormatProperties(metaData), fmt::join(tags, ", "));
}

void SupportStandIn::AddInboxProperties(const ReportProperties& properties) {
  Record("AddInboxProperties({})", FormatProperties(properties));
}

void SupportStandIn::RequestNotificationCount() {
  Record("RequestNotificationCount()");
  // Without `Works` no event comes, not even an error, so callers can't count on an answer.
  if (Works) CallBack(SupportCallback::NotificationCount, std::to_string(UnreadNotifications));
}

bool SupportStandIn::ShowConversation() {
  Record("ShowConversation()");
  return BeginSession();
}

bool SupportStandIn::ShowFaq() {
  Record("ShowFaq()");
  return BeginSession();
}

bool SupportStandIn::ShowFaqSection(const std::string& sectionId) {
  Record("ShowFaqSection({})", sectionId);
  return BeginSession();
}

bool SupportStandIn::ShowInbox() {
  Record("ShowInbox()");
  return BeginSession();
}

// The caller gets the result first, and `SessionBegan` follows separately. If the screen doesn't
// open, there is no event.
bool SupportStandIn::BeginSession() {
  if (Works) CallBack(SupportCallback::SessionBegan);
  return Works;
}

void SupportStandIn::CallBack(SupportCallback callback, const std::string& text) {
  // The text is captured by value, because the caller's string may be a temporary, as in
  // `RequestNotificationCount`. `Works` isn't checked here, so a direct call is delivered
  // regardless.
  AnswerLater([this, callback, text] { CalledBack.Raise(callback, text); });
}

}  // namespace game
