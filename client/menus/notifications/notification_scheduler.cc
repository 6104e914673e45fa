#include "client/menus/notifications/notification_scheduler.h"

#include <algorithm>
#include <chrono>

#include "base/log.h"
#include "client/menus/keys/key_styles.h"
#include "client/platform/notifications/notification_service.h"
#include "client/player/data/player_data_service.h"
#include "client/player/events/events_service.h"
#include "client/player/leagues/league_service.h"
#include "client/player/tutorial/tutorial_service.h"
#include "client/toolkit/text/localization.h"
#include "engine/app/engine_callback_service.h"
#include "protocol/countdowns.h"

namespace game {
namespace {

using std::chrono::duration_cast;
using std::chrono::seconds;

constexpr int NO_CRAFTING_DELAY = 10;
constexpr int READY_REMINDER_DELAY = 24 * 60 * 60;

NotificationService& Notifications() { return Services::Get<NotificationService>(); }
PlayerDataService& Player() { return Services::Get<PlayerDataService>(); }

int GetSecondsLeft(const PlayerKeys::Forge& forge) { return static_cast<int>(TimeRemaining(forge, Time().UtcNow())); }

NotificationService::UserData MakeUserData(const char* type, const char* deeplink) {
  return {{NotificationService::NOTIFICATION_KEY_TYPE, type},
          {NotificationService::NOTIFICATION_KEY_DEEPLINK, deeplink}};
}

/// The list also holds what the last run of the game has scheduled.
void ForgetEarlier(const char* type) {
  Notifications().CancelNotificationsWithUserData(NotificationService::NOTIFICATION_KEY_TYPE, type);
}

}  // namespace

void NotificationScheduler::OnCreated() {
  Services::Get<EngineCallbackService>().ApplicationPauseEvent.Subscribe<&NotificationScheduler::OnApplicationPause>(
      this);
}

void NotificationScheduler::OnApplicationPause(bool isPaused) {
  if (!isPaused || !Player().IsInitialized()) return;
  if (NotificationService::KeyNotificationsEnabled()) {
    RemindOfWaitingKeys();
    ScheduleReadyKeys();
    ScheduleFreeKey();
  }
  if (NotificationService::EventNotificationsEnabled()) ScheduleEvents();
  if (NotificationService::LeagueNotificationsEnabled()) ScheduleLeagueEnd();
}

void NotificationScheduler::RemindOfWaitingKeys() {
  const auto isIdle = [](dtos::inventory::ForgeType type) {
    return !Player().FindChargingForge(type) &&
           std::ranges::any_of(Player().Data().Forges(), [&](const Shared<PlayerKeys::Forge>& forge) {
             return forge->Message.type() == type && IsReadyToCraft(forge->Message);
           });
  };
  if (!isIdle(dtos::inventory::PvE) && !isIdle(dtos::inventory::PvP)) return;
  Notifications().ScheduleLocalNotification(ToPlainText({"notification_no_key_crafting_title"}),
                                            ToPlainText({"notification_no_key_crafting_body"}), NO_CRAFTING_DELAY,
                                            MakeUserData("nocraftreminder", "Deeplink-Keymaker"));
}

void NotificationScheduler::ScheduleReadyKeys() {
  for (const Shared<PlayerKeys::Forge>& forge : Player().Data().Forges()) {
    // The free key has a reminder of its own.
    if (forge->Message.type() == dtos::inventory::Free || !IsCrafting(*forge, Time().UtcNow())) continue;
    const Shared<core::GachaKey> key = PlayerKeys::GetKey(forge->Message.keyid());
    if (!key) continue;
    const auto schedule = [&](const std::string& term, int delay) {
      const std::string body = ToPlainText({term + "_body", {{"KEY", KeyStyle::GetName(key->type()).Key, true}}});
      Notifications().ScheduleForgeNotification(forge->Message.id(), GetSecondsLeft(*forge) + delay,
                                                ToPlainText({term + "_title"}), body);
    };
    schedule("notification_key_ready", 1);
    schedule("notification_key_ready_reminder", READY_REMINDER_DELAY);
  }
}

void NotificationScheduler::ScheduleFreeKey() {
  ForgetEarlier("freekey");
  if (!Services::Get<TutorialService>().IsCombatTrainingDone()) return;
  const Shared<PlayerKeys::Forge> forge = Player().Data().GetFreeKeyForge();
  if (!forge) return Log::Warning("[NotificationService] Could not find free key forge!");
  if (IsReadyToUse(*forge, Time().UtcNow())) return;
  Notifications().ScheduleLocalNotification(ToPlainText({"notification_freekey_ready_title"}),
                                            ToPlainText({"notification_freekey_ready_body"}), GetSecondsLeft(*forge),
                                            MakeUserData("freekey", "Deeplink-Main"));
}

void NotificationScheduler::ScheduleEvents() {
  ForgetEarlier("eventStarted");
  if (!Services::Get<TutorialService>().IsCombatTrainingDone()) {
    return Log::Info("Combat training not done, not scheduling notifications");
  }
  if (!Player().CanAccessEvents()) return;
  for (const EventCampaignData& event : Services::Get<EventsService>().GetUpcomingEvents()) {
    const LocalizedString::Variable name("EVENT_NAME", event.Event.Title(), true);
    const LocalizedString::Variable description("EVENT_DESCRIPTION", event.Event.Description(), true);
    Notifications().ScheduleLocalNotification(
        ToPlainText({event.Event.NotificationTitle(), {name}}),
        ToPlainText({event.Event.NotificationDescription(), {name, description}}),
        static_cast<int>(duration_cast<seconds>(event.StartsAt - Time().UtcNow()).count()),
        MakeUserData("eventStarted", "Deeplink-Event"));
  }
}

void NotificationScheduler::ScheduleLeagueEnd() {
  ForgetEarlier("leagueended");
  const Shared<League>& league = Services::Get<LeagueService>().CurrentLeague();
  if (!league || HasEnded(*league, Time().UtcNow())) return;
  Notifications().ScheduleGenericEventEndNotification("leagueended", ToPlainText({"notification_season_ended_title"}),
                                                      ToPlainText({"notification_season_ended_body"}), "Deeplink-Arena",
                                                      EndsAt(*league));
}

}  // namespace game
