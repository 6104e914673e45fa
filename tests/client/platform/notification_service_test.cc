#include "client/platform/notifications/notification_service.h"

#include <chrono>

#include "client/platform/settings/game_settings.h"
#include "client/platform/settings/notification_settings.h"
#include "tests/client/platform/platform_app.h"

namespace game {
namespace {

NotificationService& Notifier() { return Services::Get<NotificationService>(); }

TEST(NotificationService, FollowsTheLinkOfTheNotificationThatBroughtThePlayerBack) {
  PlatformApp app;
  NotificationsStandIn& device = app.StandIns().Notifications;
  std::vector<std::string> links;
  Notifier().DeeplinkNotificationReceived.Subscribe(&app, [&](const std::string& link) { links.push_back(link); });
  for (const double delay : {0.1, 4.0}) {
    app->SetPaused(true);
    Notifier().ScheduleLocalNotification("Later", "", 9000, {});
    Notifier().ScheduleForgeNotification("1", 60, "Ready", "");
    app.Frames(1, 100);
    device.Open(device.Scheduled().rbegin()->first);
    app->SetPaused(false);
    app.Frames(1, delay);
    EXPECT_THAT(device.Scheduled(), testing::IsEmpty());
    EXPECT_THAT(links, testing::ElementsAre("Deeplink-Keymaker"));
  }
  EXPECT_THAT(app.Sent,
              testing::ElementsAre(PlatformApp::SentEvent{
                  "notification_opened", {{"notification_type", "local"}, {"deeplink", "Deeplink-Keymaker"}}}));
}

TEST(NotificationService, KnowsTheLaunchNotificationAfterARestart) {
  PlatformApp app;
  app.Stored().SetString("Notifications", R"({"Notifications": [{"ID": "damaged)");
  Notifier().ScheduleLocalNotification("Title", "\xFF", 60, {{"type", "freekey"}});
  app.StandIns().Notifications.LaunchId = 1;
  Services::ResetAll();
  std::vector<std::optional<std::string>> answers;
  for (const char* key : {"type", "deeplink"}) {
    Notifier().GetLaunchNotificationUserDataValue(key, &app, [&](const auto& value) { answers.push_back(value); });
  }
  app.Frames(2);
  EXPECT_THAT(answers, testing::ElementsAre("freekey", std::nullopt));
}

TEST(NotificationService, KeepsOneNotificationForAnEndAndObeysTheSettings) {
  PlatformApp app;
  const auto& scheduled = app.StandIns().Notifications.Scheduled();
  for (const int hours : {1, 1, 2}) {
    Notifier().ScheduleGenericEventEndNotification("leagueended", "", "", "",
                                                   Time().UtcNow() + std::chrono::hours(hours));
  }
  ASSERT_EQ(scheduled.size(), 1);
  EXPECT_EQ(scheduled.at(2).Seconds, 7200);

  GameSettings::Get<NotificationKeyForgeSetting>().SetCurrentStep(0);
  GameSettings::Apply();
  Notifier().ScheduleForgeNotification("1", 60, "", "");
  EXPECT_THAT(scheduled, testing::IsEmpty());
}

TEST(NotificationService, WaitsForThePermissionOnIos) {
  PlatformApp app({}, OnPlatform(Platform::Ios));
  Notifier().ScheduleLocalNotification("", "", 60, {});
  EXPECT_THAT(app.StandIns().Notifications.Scheduled(), testing::IsEmpty());
  Notifier().RegisterForNotifications();
  app.PauseAndResume();
  Services::ResetAll();
  Notifier().RegisterForNotifications();
  Notifier().ScheduleLocalNotification("", "", 60, {});
  EXPECT_EQ(app.StandIns().Notifications.Scheduled().size(), 1);
  EXPECT_EQ(app.Sent.size(), 1);
}

}  // namespace
}  // namespace game
