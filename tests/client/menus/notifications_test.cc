#include <gmock/gmock.h>

#include "client/platform/settings/game_settings.h"
#include "client/platform/settings/notification_settings.h"
#include "client/player/leagues/league_service.h"
#include "tests/client/menus/keys/smith.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

class NotificationsTest : public testing::Test {
 protected:
  NotificationsStandIn& Device() { return smith_.Client.Use()->GetDevice().StandIns().Notifications; }

  /// Returns what the device will show meanwhile: the title, and after how many hours.
  std::vector<std::string> Leave() {
    smith_.Client.Use()->SetPaused(true);
    std::vector<std::string> reminders;
    for (const auto& [id, reminder] : Device().Scheduled()) {
      reminders.push_back(fmt::format("{} h: {}", reminder.Seconds / 3600, reminder.Title));
    }
    return reminders;
  }
  void ComeBack() {
    smith_.Client.Use()->SetPaused(false);
    smith_.Player().Wait(0.5);
  }
  void ComeBackThrough(const std::string& title) {
    for (const auto& [id, reminder] : Device().Scheduled()) {
      if (reminder.Title != title) continue;
      Device().Open(id);
      break;
    }
    ComeBack();
  }

  OnlineGame game_;
  Smith smith_{game_};
};

TEST_F(NotificationsTest, EachSettingHasItsOwn) {
  EXPECT_THAT(Leave(), IsEmpty()) << "for a player who has just begun";
  ComeBack();
  smith_.Edit([this](server::Account& account) {
    Smith::Advance(account);
    Smith::FillForges(account, dtos::inventory::PvE, {"embers_omega", "embers_alpha"});
    Smith::FillForges(account, dtos::inventory::PvP, {"arena_1_alpha"});
    for (server::Forge& forge : *account.mutable_forges()) {
      if (forge.type() == dtos::inventory::Free) forge.set_readyat(ToEpochSeconds(game_.Server.Now()) + 3 * 3600);
    }
  });
  smith_.Data().StartCharging(smith_.Account().forges(0).id());
  smith_.Client.Get<LeagueService>().UpdateCurrentLeague();
  game_.RunFor(1);

  const auto leaveWith = [this]<class Setting>(std::in_place_type_t<Setting>) {
    smith_.Client.Use();
    for (auto* setting : GameSettings::GetAll<NotificationSetting>()) setting->SetCurrentStep(0);
    GameSettings::Get<Setting>().SetCurrentStep(1);
    const std::vector<std::string> reminders = Leave();
    ComeBack();
    return reminders;
  };
  EXPECT_THAT(leaveWith(std::in_place_type<NotificationKeyForgeSetting>), IsEmpty());
  EXPECT_THAT(leaveWith(std::in_place_type<NotificationEventsSetting>), IsEmpty());
  EXPECT_THAT(leaveWith(std::in_place_type<NotificationLeagueSetting>), IsEmpty());
}

}  // namespace
}  // namespace game
