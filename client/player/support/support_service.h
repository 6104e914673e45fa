#pragma once

#include <string>
#include <vector>

#include "engine/app/services.h"
#include "engine/core/relay.h"
#include "engine/core/routine.h"
#include "engine/device/reporting_services.h"

namespace dtos::account {
class SupportTags;
}

namespace game {

class EngineCallbackService;

/// Tells customer support who the player is and how far they have come, and counts its unread replies.
class SupportService final : public Object, public IInitializationService {
 public:
  explicit SupportService(EngineCallbackService& engineCallbacks);

  bool IsInitialized() const override { return true; }

  /// After every login. The meta data follow five seconds later, when the player's state has arrived.
  void Login();
  void UpdateMetaData();

  int NotificationCount() const { return notificationCount_; }
  /// Raises `NotificationCountChanged` at once with the known count, and again if support answers with another.
  void RequestNotificationCount();

  /// Those of the help button that was pressed last.
  std::vector<std::string> AdditionalTags;
  Signal<int> NotificationCountChanged;

 private:
  void OnCalledBack(SupportCallback callback, const std::string& text);
  void OnSessionBegan();
  void OnSessionEnded();
  void OnTagsReceived(const dtos::account::SupportTags& tags);
  void UpdateNotificationCount(const std::string& text);
  Routine UpdateMetaDataLater();

  Relay<SupportCallback, const std::string&> calledBack_;
  int notificationCount_ = 0;
  bool askForNotifications_ = false;
  std::vector<std::string> serverTags_;
};

}  // namespace game
