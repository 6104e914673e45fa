#include <gmock/gmock.h>

#include "client/app/siege_player.h"
#include "client/flow/behaviours/deeplink_behaviours.h"
#include "client/platform/settings/game_settings.h"
#include "client/platform/settings/notification_settings.h"
#include "client/player/leagues/league_service.h"
#include "tests/client/menus/keys/smith.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class NotificationsTest : public testing::Test {
 protected:
  void SetUp() override { smith_.Client.Use()->GetDevice().StandIns().ActAsPhone(); }

  NotificationsStandIn& Device() { return smith_.Client.Use()->GetDevice().StandIns().Notifications; }

  /// Returns what the device will show meanwhile: the title, and after how many hours.
  std::vector<std::string> Leave() {
    smith_.Client.Use()->SetPaused(true);
    std::vector<std::string> reminders;
    for (const auto& [id, reminder] : Device().Scheduled()) {
      reminders.push_back(fmt::format("{} h: {}", std::lround(reminder.Seconds / 3600.0), reminder.Title));
    }
    return reminders;
  }
  void ComeBack() {
    smith_.Client.Use()->SetPaused(false);
    smith_.Player().Wait(0.5);
  }
  int Find(const std::string& title) {
    for (const auto& [id, reminder] : Device().Scheduled()) {
      if (reminder.Title == title) return id;
    }
    return INotifications::NO_ID;
  }
  void ComeBackThrough(const std::string& title) {
    Device().Open(Find(title));
    ComeBack();
  }

  /// One that charges for eight hours, one that waits, and a free one that takes three hours more.
  void GiveKeys() {
    smith_.Edit([this](server::Account& account) {
      Smith::Advance(account);
      Smith::FillForges(account, dtos::inventory::PvE, {"embers_omega", "embers_alpha"});
      Smith::FillForges(account, dtos::inventory::PvP, {"arena_1_alpha"});
      for (server::Forge& forge : *account.mutable_forges()) {
        if (forge.type() == dtos::inventory::Free) forge.set_readyat(ToEpochSeconds(game_.Server.Now()) + 3 * 3600);
      }
    });
    smith_.Data().StartCharging(smith_.Account().forges(0).id());
    game_.RunFor(1);
  }

  OnlineGame game_;
  Smith smith_{game_};
};

TEST_F(NotificationsTest, EachSettingHasItsOwn) {
  EXPECT_THAT(Leave(), IsEmpty()) << "for a player who has just begun";
  ComeBack();
  GiveKeys();
  smith_.Client.Get<LeagueService>().UpdateCurrentLeague();
  game_.RunFor(1);

  const auto leaveWith = [this]<class Setting>(std::in_place_type_t<Setting>) {
    smith_.Client.Use();
    for (auto* setting : GameSettings::GetAll<NotificationSetting>()) setting->SetCurrentStep(0);
    GameSettings::Get<Setting>().SetCurrentStep(1);
    const std::vector<std::string> reminders = Leave();
    ComeBack();
    EXPECT_THAT(Device().Scheduled(), IsEmpty());
    return reminders;
  };
  EXPECT_THAT(leaveWith(std::in_place_type<NotificationKeyForgeSetting>),
              ElementsAre("0 h: A forge stands cold", "8 h: A key is ready!", "32 h: Who is behind the gate?",
                          "3 h: Your free key is ready!"));
  EXPECT_THAT(leaveWith(std::in_place_type<NotificationEventsSetting>),
              ElementsAre("64 h: Ram Race has begun!", "148 h: Night of the Ghouls has begun!",
                          "232 h: Ram Race has begun!", "316 h: Night of the Ghouls has begun!",
                          "400 h: Ram Race has begun!", "484 h: Night of the Ghouls has begun!"));
  EXPECT_THAT(leaveWith(std::in_place_type<NotificationLeagueSetting>), ElementsAre("168 h: The season is over!"));
}

TEST_F(NotificationsTest, AnOpenedOneLeadsToItsScreen) {
  GiveKeys();
  smith_.Tap("MainMenu/Settings");
  Leave();
  ComeBackThrough("A key is ready!");
  smith_.Player().WaitFor("Forges");
  smith_.Player().PressBack();
  smith_.Player().WaitUntilGone("Forges");

  Leave();
  const int launchId = Find("A key is ready!");
  for (int restart = 0; restart < 2; ++restart) {
    smith_.Relaunch();
    Device().LaunchId = launchId;
    SetUp();
    smith_.Player().WaitFor("Forges", 30);
    smith_.Player().WaitUntilGone("Splash");
    smith_.Player().PressBack();
    smith_.Player().WaitUntilUsable("MainMenu/Keys");
  }
}

TEST_F(NotificationsTest, NoneLeadsOutOfABattle) {
  GiveKeys();
  smith_.Tap("MainMenu/Campaign");
  SiegePlayer siege(*smith_.Client.Use(), smith_.Player());
  siege.WaitForCards();
  Leave();
  ComeBackThrough("A key is ready!");
  smith_.Player().Wait(DeeplinkFlowBehaviour::PATIENCE + 1);
  EXPECT_TRUE(siege.Hud());
  smith_.Player().PressBack();
  smith_.Tap("Leave");
  smith_.Player().WaitUntilUsable("MainMenu/Keys");
  EXPECT_FALSE(smith_.Player().Sees("Forges")) << "nobody remembers it by now";
}

TEST_F(NotificationsTest, ANoticeThatWasLeftForThePlayerIsShownOnce) {
  smith_.Data().AddPendingNotification("tutorialMigration");
  smith_.Expect("A fresh start");
  smith_.Player().PressBack();
  smith_.Player().WaitUntilGone(OnScreen::Text("A fresh start"));
  smith_.Player().Wait(1);
  EXPECT_FALSE(smith_.Player().Sees(OnScreen::Text("A fresh start")));
}

}  // namespace
}  // namespace game
