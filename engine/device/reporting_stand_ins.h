// None of these sends anything anywhere.
#pragma once

#include <string>
#include <vector>

#include "engine/device/reporting_services.h"
#include "engine/device/stand_in.h"

namespace game {

// Lets the client run without real crash reporting, attribution, social events or support. Each
// class pairs a service interface with `StandIn`, from which the methods take their recording,
// delayed answers and the `Works` switch. Little other state is kept: whether the social service
// has started, and the counts that support reports, which are public so that they can be set from
// outside.
class CrashReporterStandIn final : public ICrashReporter, public StandIn {
 public:
  void Log(const std::string& line) override;
  void SetUserId(const std::string& id) override;
  void SetUserName(const std::string& name) override;
  void SetKeyValue(const std::string& key, const std::string& value) override;
  void StartLevel(const std::string& level, const ReportProperties& properties) override;
  void EndLevel(const std::string& level, double score, bool success, const ReportProperties& properties) override;
  void LogPurchase(const StoreProduct& product) override;
  void LogEvent(const std::string& name) override;
  void RecordException(const std::string& name, const std::string& reason, const std::string& stackTrace) override;
  /// Really ends the process.
  void Crash() override;
};

// Keeps no state of its own, so conversion data can be requested before `Initialize` and is
// answered all the same.
class AttributionStandIn final : public IAttribution, public StandIn {
 public:
  void Initialize(const std::string& developerKey, const std::string& appId) override;
  void RequestConversionData() override;
  void SetUserId(const std::string& id) override;
  void SetCurrency(const std::string& currencyCode) override;
  void TrackEvent(const std::string& name, const ReportProperties& properties) override;
};

class SocialStandIn final : public ISocial, public StandIn {
 public:
  void SelectApp(const std::string& label) override;
  void Initialize() override;
  // Still false right after `Initialize` returns; it changes when the answer runs.
  bool IsInitialized() const override { return isInitialized_; }
  void ActivateApp() override;
  void LogEvent(const std::string& name) override;
  void LogPurchase(float price, const std::string& currencyCode, const ReportProperties& properties) override;

 private:
  bool isInitialized_ = false;
};

// The `Show` methods lead to `SessionBegan` only. The end of a session has to be signalled through
// `CallBack`.
class SupportStandIn final : public ISupport, public StandIn {
 public:
  void Install() override;
  void Login(const std::string& id, const std::string& name) override;
  void SetUser(const std::string& id, const std::string& name) override;
  void UpdateMetaData(const ReportProperties& metaData, const std::vector<std::string>& tags) override;
  void AddInboxProperties(const ReportProperties& properties) override;
  void RequestNotificationCount() override;
  // While `Works` is false this gives 0, but the count that was set is kept for later.
  int UnreadInboxCount() const override { return Works ? UnreadInboxMessages : 0; }
  bool ShowConversation() override;
  bool ShowFaq() override;
  bool ShowFaqSection(const std::string& sectionId) override;
  bool ShowInbox() override;

  /// Acts as if the service had something to report, for instance that the player has closed its screen.
  void CallBack(SupportCallback callback, const std::string& text = {});

  // Read at the request, not at the answer: if it is 3 then and 5 soon after, the event still says
  // 3.
  int UnreadNotifications = 0;
  int UnreadInboxMessages = 0;

 private:
  // The `Show` methods record themselves first and then return its result, so they succeed or fail
  // alike.
  bool BeginSession();
};

}  // namespace game
