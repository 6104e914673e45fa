#include "client/platform/notifications/notification_service.h"

#include <algorithm>
#include <chrono>
#include <nlohmann/json.hpp>

#include "client/platform/analytics_service.h"
#include "client/platform/current_device.h"
#include "client/platform/settings/game_settings.h"
#include "client/platform/settings/notification_settings.h"
#include "engine/app/engine_callback_service.h"

namespace game {
namespace {

using Notification = NotificationService::Notification;
using Json = nlohmann::ordered_json;

constexpr std::string_view RECORD_KEY = "Notifications";
constexpr const char* EVENT_END_TIME_KEY = "event-end-time";
/// A notification that is opened later than this after waking wasn't what brought the player back.
constexpr double OPENING_SECONDS = 3;

int64_t ToTicks(UtcTime time) {
  using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
  constexpr int64_t TICKS_AT_1970 = 621'355'968'000'000'000;
  return TICKS_AT_1970 + std::chrono::duration_cast<Ticks>(time.time_since_epoch()).count();
}

bool NeedsPermission() { return CurrentDevice().Facts().Platform == Platform::Ios; }

const Notification* FindById(const std::vector<Notification>& notifications, int id) {
  const auto found = std::ranges::find(notifications, id, &Notification::ID);
  return found == notifications.end() ? nullptr : &*found;
}

Json ToJson(const Notification& notification) {
  Json pairs = Json::array();
  for (const auto& [key, value] : notification.UserDataPairs) pairs.push_back({{"key", key}, {"value", value}});
  return {{"ID", notification.ID},
          {"Title", notification.Title},
          {"Body", notification.Body},
          {"dateTimeTicks", notification.DateTimeTicks},
          {"userDataPairs", pairs}};
}

Notification FromJson(const Json& stored) {
  Notification notification{stored.at("ID"), stored.at("Title"), stored.at("Body"), stored.at("dateTimeTicks"), {}};
  for (const Json& pair : stored.at("userDataPairs")) {
    notification.UserDataPairs.emplace_back(pair.at("key").get<std::string>(), pair.at("value").get<std::string>());
  }
  return notification;
}

}  // namespace

std::optional<std::string> Notification::GetUserDataValue(std::string_view key) const {
  for (const auto& [name, value] : UserDataPairs) {
    if (name == key) return value;
  }
  return std::nullopt;
}

NotificationService::NotificationService(EngineCallbackService& engineCallbacks)
    : timeOfAwake_(Time().RealTime()),
      opened_(CurrentDevice().Notifications().Opened),
      launchIdLoaded_(CurrentDevice().Notifications().LaunchIdLoaded) {
  // The list stays, because it holds the notification that launched the application.
  LoadNotifications();
  CancelAllLocalNotifications();
  engineCallbacks.ApplicationPauseEvent.Subscribe<&NotificationService::OnApplicationPause>(this);
  opened_.Subscribe<&NotificationService::OnLocalNotificationReceived>(this);
  launchIdLoaded_.Subscribe<&NotificationService::OnLaunchIdLoaded>(this);
}

void NotificationService::RegisterForNotifications() {
  if (!NeedsPermission() || std::exchange(hasAskedToRegisterForNotifications_, true)) return;
  Services::Get<AnalyticsService>().SendEvent(AnalyticsEvents::NOTIFICATIONS_REGISTER_DIALOG_SHOWN);
  SaveNotifications();
}

bool NotificationService::KeyNotificationsEnabled() { return GameSettings::Get<NotificationKeyForgeSetting>().IsOn(); }

bool NotificationService::EventNotificationsEnabled() { return GameSettings::Get<NotificationEventsSetting>().IsOn(); }

bool NotificationService::LeagueNotificationsEnabled() { return GameSettings::Get<NotificationLeagueSetting>().IsOn(); }

void NotificationService::ScheduleLocalNotification(const std::string& title, const std::string& body, int seconds,
                                                    UserData userData) {
  if (NeedsPermission() && !hasAskedToRegisterForNotifications_) {
    return Log::Info("Not scheduling notification, player hasn't seen the notification permission dialog.");
  }
  const int id = CurrentDevice().Notifications().Schedule(title, body, seconds);
  if (id == INotifications::NO_ID) return;
  Log::Info("[NotificationService] Notification scheduled with id {} in {} seconds.", id, seconds);
  // A device may use the ids of an earlier run again.
  std::erase_if(notifications_, [&](const Notification& earlier) { return earlier.ID == id; });
  notifications_.push_back(
      {id, title, body, ToTicks(Time().UtcNow() + std::chrono::seconds(seconds)), std::move(userData)});
  SaveNotifications();
}

void NotificationService::ScheduleForgeNotification(const std::string& forgeId, int seconds, const std::string& title,
                                                    const std::string& body) {
  if (!KeyNotificationsEnabled()) return;
  ScheduleLocalNotification(title, body, seconds,
                            {{NOTIFICATION_KEY_FORGE, forgeId},
                             {NOTIFICATION_KEY_DEEPLINK, "Deeplink-Keymaker"},
                             {NOTIFICATION_KEY_TYPE, "forgeready"}});
}

void NotificationService::ScheduleGenericEventEndNotification(const std::string& type, const std::string& title,
                                                              const std::string& body, const std::string& deeplink,
                                                              UtcTime endTime) {
  const std::string endText = std::to_string(ToTicks(endTime));
  if (const auto earlier = GetNotificationsWithUserData(NOTIFICATION_KEY_TYPE, type); !earlier.empty()) {
    if (earlier.front().GetUserDataValue(EVENT_END_TIME_KEY) == endText) return;
    CancelNotification(earlier.front().ID);
  }
  const auto seconds = std::chrono::duration_cast<std::chrono::duration<int>>(endTime - Time().UtcNow());
  ScheduleLocalNotification(
      title, body, seconds.count(),
      {{NOTIFICATION_KEY_TYPE, type}, {NOTIFICATION_KEY_DEEPLINK, deeplink}, {EVENT_END_TIME_KEY, endText}});
}

void NotificationService::CancelNotification(int id) {
  CurrentDevice().Notifications().Cancel(id);
  std::erase_if(notifications_, [&](const Notification& notification) { return notification.ID == id; });
  SaveNotifications();
}

void NotificationService::CancelNotificationsWithUserData(std::string_view key, std::string_view value) {
  for (const Notification& notification : GetNotificationsWithUserData(key, value)) CancelNotification(notification.ID);
}

void NotificationService::CancelAllLocalNotifications() { CurrentDevice().Notifications().CancelAll(); }

std::vector<Notification> NotificationService::GetNotificationsWithUserData(std::string_view key,
                                                                            std::string_view value) const {
  std::vector<Notification> found;
  for (const Notification& notification : notifications_) {
    if (notification.GetUserDataValue(key) == value) found.push_back(notification);
  }
  return found;
}

const Notification* NotificationService::GetNotification(int id) const { return FindById(notifications_, id); }

void NotificationService::GetLaunchNotificationUserDataValue(std::string userDataKey, Object* owner,
                                                             ValueReceiver callback) {
  launchIdAnswers_->Subscribe(owner, [this, key = std::move(userDataKey), callback = std::move(callback)](int id) {
    const Notification* notification = GetNotification(id);
    callback(notification ? notification->GetUserDataValue(key) : std::nullopt);
  });
  CurrentDevice().Notifications().LoadLaunchId();
}

void NotificationService::OnLaunchIdLoaded(int id) {
  Log::Info("Launch notification id: {}", id);
  std::exchange(launchIdAnswers_, std::make_unique<Signal<int>>())->Raise(id);
}

void NotificationService::OnApplicationPause(bool isPaused) {
  if (isPaused) return timeOfAwake_.reset();
  CancelAllLocalNotifications();
  cancelledOnResume_ = std::exchange(notifications_, {});
  SaveNotifications();
  timeOfAwake_ = Time().RealTime();
}

void NotificationService::OnLocalNotificationReceived(int id) {
  if (!timeOfAwake_ || Time().RealTime() - *timeOfAwake_ > OPENING_SECONDS) return;
  const Notification* notification = GetNotification(id);
  if (!notification) notification = FindById(cancelledOnResume_, id);
  if (!notification) return;

  const std::optional<std::string> deeplink = notification->GetUserDataValue(NOTIFICATION_KEY_DEEPLINK);
  Services::Get<AnalyticsService>().SendEvent(
      AnalyticsEvents::NOTIFICATION_OPENED, {{"notification_type", "local"}, {"deeplink", deeplink.value_or("none")}});
  if (!deeplink) return;
  Log::Info("Deeplink notification received: {}", *deeplink);
  DeeplinkNotificationReceived.Raise(*deeplink);
}

void NotificationService::LoadNotifications() {
  const std::string text = DeviceSettings().GetString(RECORD_KEY);
  if (text.empty()) return;
  try {
    const Json record = Json::parse(text);
    hasAskedToRegisterForNotifications_ = record.value("HasAskedToRegisterForNotifications", false);
    for (const Json& stored : record.value("Notifications", Json::array())) notifications_.push_back(FromJson(stored));
  } catch (const Json::exception&) {
    Log::Warning("[NotificationService] The stored notifications are damaged.");
    notifications_.clear();
  }
}

void NotificationService::SaveNotifications() {
  const int64_t now = ToTicks(Time().UtcNow());
  std::erase_if(notifications_, [&](const Notification& notification) { return notification.DateTimeTicks < now; });
  Json list = Json::array();
  for (const Notification& notification : notifications_) list.push_back(ToJson(notification));
  const Json record = {{"HasAskedToRegisterForNotifications", hasAskedToRegisterForNotifications_},
                       {"IsRegisteredForNotifications", false},
                       {"Notifications", list}};
  DeviceSettings().SetString(RECORD_KEY, record.dump(-1, ' ', false, Json::error_handler_t::replace));
}

}  // namespace game
