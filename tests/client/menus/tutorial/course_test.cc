#include <cstdlib>

#include "tests/client/menus/tutorial/novice.h"

namespace game {
namespace {

using testing::IsEmpty;

constexpr const char* CHAPTERS[] = {"first_siege", "upgrade", "combat_training", "story", "keys", "army", "versus"};

// COURSE_PICTURES=1 plays it on screens of all shapes.
TEST(CourseTest, LeadsWhoeverFollowsItThroughTheWholeGame) {
  std::vector<PixelSize> sizes = {{1280, 720}};
  if (std::getenv("COURSE_PICTURES")) sizes.insert(sizes.end(), {{1560, 720}, {1024, 768}});
  for (const PixelSize size : sizes) {
    OnlineGame game(1, Newcomers::AreGuided);
    Novice novice(game, {.Size = size, .Drawing = Draws::ForPictures});
    novice.StepSeen = [&](const std::string& step) {
      novice.Player().Wait(0.6);  // its hint fades in
      for (const char* language : {"German", "English"}) {
        novice.Client.Use()->GetTranslations().SetCurrentLanguage(language);
        novice.TakePicture(fmt::format("course_{}x{}_{}_{}", size.x, size.y, step, language));
      }
    };
    for (const char* chapter : CHAPTERS) {
      novice.Learn(chapter);
      EXPECT_THAT(novice.Client.Use().TakeErrors(), IsEmpty()) << chapter;
    }
  }
}

TEST(CourseTest, GoesOnAfterACrashAndACutAtEveryStep) {
  OnlineGame game(1, Newcomers::AreGuided);
  Novice novice(game);
  novice.StepSeen = [&](const std::string&) {
    novice.Client.Kill();
    novice.Restart();
    novice.ReachMenu();
    novice.Client.CutLinks();
  };
  for (const char* chapter : CHAPTERS) novice.Learn(chapter);
  const server::Account account = novice.Account();
  EXPECT_EQ(
      account.clientdata().at(TutorialService::STORAGE_KEY).find("first_siege,upgrade,combat_training,story,keys"), 0u);
  for (const server::Forge& forge : account.forges()) EXPECT_EQ(forge.keyid(), "");
  for (const server::DifficultyProgress& progress : account.progress()) {
    EXPECT_EQ(progress.siegeswon(), progress.campaign() == 0 ? 2 : 1);
  }
  novice.Client.Use().TakeErrors();  // of battles that were cut short
}

TEST(CourseTest, OnlyTheFirstKeyIsTaught) {
  for (const bool isRushed : {false, true}) {
    OnlineGame game(1, Newcomers::AreGuided);
    Novice novice(game);
    novice.ReachMenu();
    novice.Edit([](server::Account& account) {
      Novice::TakeDailyReward(account);
      for (const auto& [campaign, wins] : {std::pair(0, 2), std::pair(1, 1)}) {
        server::DifficultyProgress* progress = account.add_progress();
        progress->set_campaign(campaign);
        progress->set_siegeswon(wins);
      }
      for (server::Forge& forge : *account.mutable_forges()) {
        if (forge.type() == dtos::inventory::PvE) forge.set_keyid("embers_alpha");
      }
    });
    while (!novice.SeenSteps.contains("keys_wait")) novice.DoWhatIsShown();
    novice.Player().PressBack();
    novice.ReachMenu();
    novice.Player().Wait(1);
    EXPECT_FALSE(novice.Player().Sees(OnScreen::Text("Charge your first key")));

    novice.Tap("MainMenu/Keys");
    if (isRushed) {
      novice.Tap("Charging/Bar");
      novice.Tap("Body/Rush");
      novice.SkipReveal();
    } else {
      novice.Learn("keys");
      novice.Player().Wait(1);
    }
    EXPECT_TRUE(novice.HasDone("keys"));
    EXPECT_EQ(std::ranges::count(novice.Account().forges(), "embers_alpha", &server::Forge::keyid), 2);
  }
}

TEST(CourseTest, WhoeverFightsOnIsNoLongerLedBack) {
  OnlineGame game(1, Newcomers::AreGuided);
  Novice novice(game);
  novice.ReachMenu();
  novice.Edit([](server::Account& account) {
    Novice::TakeDailyReward(account);
    account.add_progress()->set_siegeswon(2);
  });
  novice.Data().SetOnGoingCampaign(1, 0);
  novice.StepSeen = [](const std::string&) {};
  while (!novice.SeenSteps.contains("return_map")) novice.DoWhatIsShown();
  SiegePlayer(*novice.Client.Use(), novice.Player()).WaitForCards();
  EXPECT_FALSE(novice.Client.Get<TutorialService>().IsReturningToMainMenu());
}

TEST(CourseTest, NobodyIsTaughtWhatTheirProgressShowsThatTheyKnow) {
  struct Case {
    std::vector<std::pair<int32_t, int32_t>> Wins;  // by campaign
    const char* Step;                               // that the menu starts with
    int DoneChapters;                               // of the first six
  };
  const Case cases[] = {
      {{{0, 1}}, "combat_training_menu", 1},
      {{{0, 2}}, "story_menu", 3},
      {{{0, 2}, {1, 1}}, "army_menu", 5},
      {{{0, 2}, {1, 4}}, "", 6},
  };
  for (const Case& each : cases) {
    OnlineGame game(1, Newcomers::AreGuided);
    Novice veteran(game);
    veteran.ReachMenu();
    const std::string id = veteran.Data().PlayerID();
    veteran.Client.Quit();
    game.Server.Game().EditAccount(id, [&](server::Account& account) {
      GameUser::TakeDailyReward(account);
      for (const char* key : {TutorialService::STORAGE_KEY, TutorialService::TUTORIAL_VERSION_KEY}) {
        account.mutable_clientdata()->erase(key);
      }
      for (server::Forge& forge : *account.mutable_forges()) forge.clear_keyid();
      for (const auto& [campaign, wins] : each.Wins) {
        server::DifficultyProgress* progress = account.add_progress();
        progress->set_campaign(campaign);
        progress->set_siegeswon(wins);
      }
    });
    veteran.Restart();
    veteran.ReachMenu();
    veteran.Player().Wait(1);
    std::vector<std::string> steps;
    for (const auto& step : CurrentScene().FindComponents<TutorialStep>()) {
      if (step->IsActiveOnscreen() && step->GetComponent<TutorialBehaviourTooltip>()) steps.push_back(step->StepID());
    }
    EXPECT_EQ(fmt::format("{}", fmt::join(steps, ",")), each.Step);
    EXPECT_EQ(std::count_if(CHAPTERS, CHAPTERS + 6, [&](const char* chapter) { return veteran.HasDone(chapter); }),
              each.DoneChapters);
    EXPECT_THAT(veteran.Client.Use().TakeErrors(), IsEmpty());
  }
}

}  // namespace
}  // namespace game
