// Outside services that the client reports to. Their events are raised on the main thread, and never inside the call
// that asked.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "base/event.h"
#include "engine/device/platform_accounts.h"

namespace game {

using ReportProperties = std::map<std::string, std::string>;

/// Collects what is sent along with a crash report. It must not write to the log, because the log is fed into it.
class ICrashReporter {
 public:
  virtual ~ICrashReporter() = default;

  virtual void Log(const std::string& line) = 0;
  virtual void SetUserId(const std::string& id) = 0;
  virtual void SetUserName(const std::string& name) = 0;
  virtual void SetKeyValue(const std::string& key, const std::string& value) = 0;
  virtual void StartLevel(const std::string& level, const ReportProperties& properties) = 0;
  virtual void EndLevel(const std::string& level, double score, bool success, const ReportProperties& properties) = 0;
  virtual void LogPurchase(const StoreProduct& product) = 0;
  virtual void LogEvent(const std::string& name) = 0;
  virtual void RecordException(const std::string& name, const std::string& reason, const std::string& stackTrace) = 0;
  /// Ends the process with a crash, to test the reporting.
  virtual void Crash() = 0;
};

/// Tells which advertisement led to an installation. The developer key must not be logged.
class IAttribution {
 public:
  virtual ~IAttribution() = default;

  virtual void Initialize(const std::string& developerKey, const std::string& appId) = 0;
  /// Answers with `ConversionDataReceived`.
  virtual void RequestConversionData() = 0;
  virtual void SetUserId(const std::string& id) = 0;
  virtual void SetCurrency(const std::string& currencyCode) = 0;
  virtual void TrackEvent(const std::string& name, const ReportProperties& properties) = 0;

  Event<bool /*success*/, const ReportProperties&> ConversionDataReceived;
};

/// The app events of a social network.
class ISocial {
 public:
  virtual ~ISocial() = default;

  /// Chooses among the configured applications. An unknown label changes nothing.
  virtual void SelectApp(const std::string& label) = 0;
  /// Answers with `InitializeFinished`.
  virtual void Initialize() = 0;
  virtual bool IsInitialized() const = 0;
  virtual void ActivateApp() = 0;
  virtual void LogEvent(const std::string& name) = 0;
  virtual void LogPurchase(float price, const std::string& currencyCode, const ReportProperties& properties) = 0;

  Event<bool /*success*/> InitializeFinished;
};

/// What the support service reports. Each comes with a text: a message, unless noted otherwise.
enum class SupportCallback {
  SessionBegan,
  SessionEnded,
  ConversationStarted,
  UserReplied,
  SurveyCompleted,         // JSON
  NotificationReceived,    // the count in decimals
  NotificationCount,       // the count in decimals
  InAppNotificationCount,  // the count in decimals
  DisplayAttachment,       // a file's path
};

/// Customer support, which shows screens of its own.
class ISupport {
 public:
  virtual ~ISupport() = default;

  virtual void Install() = 0;
  virtual void Login(const std::string& id, const std::string& name) = 0;
  /// Says who the player is without logging in.
  virtual void SetUser(const std::string& id, const std::string& name) = 0;
  virtual void UpdateMetaData(const ReportProperties& metaData, const std::vector<std::string>& tags) = 0;
  /// Properties by which messages for the inbox are targeted.
  virtual void AddInboxProperties(const ReportProperties& properties) = 0;
  /// Answers with `SupportCallback::NotificationCount`, if the service can be reached.
  virtual void RequestNotificationCount() = 0;
  virtual int UnreadInboxCount() const = 0;

  /// These four return whether the screen opens.
  virtual bool ShowConversation() = 0;
  virtual bool ShowFaq() = 0;
  virtual bool ShowFaqSection(const std::string& sectionId) = 0;
  virtual bool ShowInbox() = 0;

  Event<SupportCallback, const std::string&> CalledBack;
};

}  // namespace game
