#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/utc_time.h"
#include "engine/core/object.h"
#include "engine/core/relay.h"

namespace game {

class EngineCallbackService;

/// Schedules the notifications that the device shows while the game is in the background, and cancels them all when it
/// comes back. It stores what it has scheduled, so that it can follow the deep link of one that the player opens.
class NotificationService final : public Object {
 public:
  static constexpr const char* NOTIFICATION_KEY_DEEPLINK = "deeplink";
  static constexpr const char* NOTIFICATION_KEY_FORGE = "forge";
  static constexpr const char* NOTIFICATION_KEY_TYPE = "type";

  using UserData = std::vector<std::pair<std::string, std::string>>;
  /// Takes a value of a notification's user data, if there is one.
  using ValueReceiver = std::function<void(const std::optional<std::string>& value)>;

  struct Notification {
    std::optional<std::string> GetUserDataValue(std::string_view key) const;

    int ID = 0;
    std::string Title;
    std::string Body;
    int64_t DateTimeTicks = 0;  // when it is due: UTC, in units of 100 ns since the year 1
    UserData UserDataPairs;
  };

  explicit NotificationService(EngineCallbackService& engineCallbacks);

  /// On iOS, nothing is scheduled until this was called once. Call it where the player sees what they are good for.
  void RegisterForNotifications();

  static bool KeyNotificationsEnabled();
  static bool EventNotificationsEnabled();
  static bool LeagueNotificationsEnabled();

  void ScheduleLocalNotification(const std::string& title, const std::string& body, int seconds, UserData userData);
  /// Does nothing if the player has switched off notifications about keys.
  void ScheduleForgeNotification(const std::string& forgeId, int seconds, const std::string& title,
                                 const std::string& body);
  /// Replaces the notification of that type, unless it has the same time.
  void ScheduleGenericEventEndNotification(const std::string& type, const std::string& title, const std::string& body,
                                           const std::string& deeplink, UtcTime endTime);

  void CancelNotification(int id);
  void CancelNotificationsWithUserData(std::string_view key, std::string_view value);
  /// On the device. The stored list stays.
  static void CancelAllLocalNotifications();

  std::vector<Notification> GetNotificationsWithUserData(std::string_view key, std::string_view value) const;
  /// Null if there is none.
  const Notification* GetNotification(int id) const;

  /// Answers in a later frame, if the owner still lives, from the notification that launched the application.
  void GetLaunchNotificationUserDataValue(std::string userDataKey, Object* owner, ValueReceiver callback);

  /// The player has opened a notification with a deep link, such as "Deeplink-Arena".
  Signal<const std::string&> DeeplinkNotificationReceived;

 private:
  void OnApplicationPause(bool isPaused);
  void OnLocalNotificationReceived(int id);
  void OnLaunchIdLoaded(int id);
  void LoadNotifications();
  void SaveNotifications();

  bool hasAskedToRegisterForNotifications_ = false;
  std::vector<Notification> notifications_;
  /// Those that coming back has cancelled. The device tells only afterwards which of them was opened.
  std::vector<Notification> cancelledOnResume_;
  std::optional<double> timeOfAwake_;  // in real time; none in the background
  Relay<int> opened_;
  Relay<int> launchIdLoaded_;
  std::unique_ptr<Signal<int>> launchIdAnswers_ = std::make_unique<Signal<int>>();
};

}  // namespace game
