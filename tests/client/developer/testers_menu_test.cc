#include "client/battle/scene/render_scale.h"
#include "client/developer/log/debug_log_line.h"
#include "client/menus/campaign/difficulty_selector.h"
#include "client/menus/campaign/zoziz_node.h"
#include "client/player/data/player_data_service.h"
#include "client/player/login_rewards/login_reward_service.h"
#include "engine/localization/number_format.h"
#include "tests/client/developer/tester.h"

namespace game {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::HasSubstr;

OnScreen MenuText(const std::string& text) { return OnScreen::Text(text).Inside("MainMenu"); }

TEST(TestersMenu, OrdinaryPlayersHaveNone) {
  OnlineGame game;
  Contender player(game);
  player.Player().PressKey(Key::BackQuote);
  player.Client.Use();
  EXPECT_TRUE(CurrentScene().FindComponents<DebugMenu>().empty());
}

TEST(TestersMenu, EachElementCanBePressed) {
  OnlineGame game;
  Tester tester(game, Draws::ForPictures);
  tester.ToggleMenu();
  tester.TakePicture("testers_menu");
  for (const Owned<IDebugElement>& element : tester.Menu().Elements()) {
    const std::string name = element->ElementName();
    // These end the client, and have tests of their own.
    if (name == "Close Engine" || name == "Test Crash Reporting") continue;
    SCOPED_TRACE(name);
    tester.Click(name);
    if (!element->HasScreen()) continue;
    tester.TakePicture("testers_" + name);
    tester.Player().Tap("Paper/Back");
  }
  tester.Click("UI Off");
  tester.ToggleMenu();
  tester.Player().WaitUntilUsable("MainMenu/Settings");
}

TEST(TestersMenu, ThreeRestingFingersOpenIt) {
  OnlineGame game;
  Tester tester(game);
  const auto touch = [&](int finger, TouchPhase phase) {
    tester.Client.Use();
    Input::Current().Post(TouchEvent{finger, phase, Vector2(100 + finger * 200, 700)});
  };
  for (const int finger : {0, 1, 2, 3}) touch(finger, TouchPhase::Began);
  tester.Player().Wait(1);
  EXPECT_FALSE(tester.Menu().DebugMenuActive()) << "four fingers";
  touch(3, TouchPhase::Ended);
  tester.Player().Wait(0.25);
  EXPECT_FALSE(tester.Menu().DebugMenuActive());
  EXPECT_TRUE(tester.Player().Sees("Hold"));
  tester.Player().Wait(0.4);
  EXPECT_TRUE(tester.Menu().DebugMenuActive());
}

TEST(TestersMenu, CheatsShowOnTheOrdinaryScreensAndStayAfterARestart) {
  OnlineGame game;
  Tester tester(game, Draws::ForPictures);
  tester.ToggleMenu();
  for (const char* cheat : {"Give Soft Currency", "Give Hard Currency", "Units Unlock All", "Units Level Up",
                            "Units Add Copies", "Campaign Unlock All", "Event End Current and Start Next in 5 mins"}) {
    tester.Click(cheat);
  }
  tester.Click("Give PvP PlayerRating", "+1,000");
  tester.Click("Store", "REFRESH UNIT OFFER IMMEDIATELY");
  tester.Player().Wait(1);
  const server::Account account = tester.Account();
  EXPECT_EQ(account.rating(), 1000);

  const auto expectAll = [&](ScriptedPlayer& player) {
    for (const int32_t amount :
         {account.wallet().soft_currency(), account.wallet().hard_currency(), account.rating()}) {
      player.WaitFor(MenuText(FormatNumber(amount)));
    }
    PlayerDataService& data = tester.Data();
    EXPECT_TRUE(data.IsPvpUnlocked() && data.IsEventsUnlocked());
    EXPECT_EQ(static_cast<int>(data.Data().Units().size()), account.units_size());
  };
  tester.ToggleMenu();
  expectAll(tester.Player());
  tester.TakePicture("testers_rich_player");
  tester.Client.Use();
  LoadBootScene();
  tester.Player().Wait(0.5);
  WaitForMainMenu(tester.Player());
  expectAll(tester.Player());
}

TEST(TestersMenu, TheDailyRewardIsChosenBeforeTheClientRestarts) {
  OnlineGame game;
  Tester tester(game);
  tester.ToggleMenu();
  tester.Click("Login Rewards");
  for (int i = 0; i < 2; ++i) tester.Click("+100");
  tester.Click("+1");
  game.Server.HoldsWork = true;
  tester.Client.Network->IsOffline = true;
  tester.Client.CutLinks();
  tester.Click("SEND");
  tester.Player().Wait(3);
  EXPECT_TRUE(tester.Player().Sees("Paper")) << "it has to wait until the server has the request";
  tester.Client.Network->IsOffline = false;
  tester.Player().WaitUntilGone("Paper", 30);
  WaitForMainMenu(tester.Player());
  EXPECT_EQ(tester.Client.Get<LoginRewardService>().LoginCounter(), 201);
}

TEST(TestersMenu, AutoWinWinsEachSiegeOnce) {
  OnlineGame game;
  Tester tester(game);
  tester.ToggleMenu();
  tester.Click("Instantly End Game", "TOGGLE AUTO WIN (TURN ON)");
  tester.ToggleMenu();
  const auto countPaid = [&] { return game.Server.Disk().Query("SELECT * FROM paid_matches").size(); };
  for (size_t siege = 1; siege <= 3; ++siege) {
    const int32_t gold = tester.Account().wallet().soft_currency();
    tester.Tap("MainMenu/Campaign");
    for (int i = 0; i < 60 && countPaid() < siege; ++i) {
      tester.Player().Wait(0.5);
      if (tester.IsAt("Campaigns")) {  // after the first one
        tester.Client.Use();
        for (const auto& button : CurrentScene().FindComponents<CampaignDifficultySelector>()) {
          if (button->Data().SelectionData == DifficultySelectionData{1, 0}) {
            tester.Player().Tap(OnScreen(&button->Owner()));
            break;
          }
        }
      }
      for (const char* next : {"TellOn", "Siege/Attack", "Understood"}) {
        try {
          if (tester.Player().Sees(next)) tester.Player().Tap(next);
        } catch (const ScriptedPlayerError&) {
          // It is just fading out.
        }
      }
    }
    tester.ReturnToMenu();
    EXPECT_EQ(countPaid(), siege);
    EXPECT_GT(tester.Account().wallet().soft_currency(), gold);
  }
}

TEST(TestersMenu, TheMapOffersSiegesOutOfTurn) {
  OnlineGame game;
  Tester tester(game);
  tester.Edit([](server::Account& account) { Contender::AddWins(account, 0, 0, 2); });
  tester.Client.Use();
  tester.Data().SetOnGoingCampaign(1, 0);
  tester.Press({"Campaign Bypass Progress Off"});
  tester.Tap("MainMenu/Campaign");
  for (int i = 0; i < 60 && !tester.Player().Sees("Siege/Attack"); ++i) {
    tester.Player().Wait(1);
    if (tester.Player().Sees("TellOn")) tester.Player().Tap("TellOn");
  }
  tester.Player().WaitUntilUsable("Siege/Attack", 30);
  tester.Client.Use();
  const auto nodes = CurrentScene().FindComponents<ZozizNodeDisplay>();
  ASSERT_GT(nodes.size(), 1u);
  tester.Player().Tap(OnScreen(&nodes[1]->Owner()));
  tester.Siege.WaitForCards();
  const int32_t gold = tester.Account().wallet().soft_currency();
  tester.ToggleMenu();
  tester.Click("Instantly End Game", "WIN");
  tester.ToggleMenu();
  tester.WaitForRewards();
  EXPECT_GT(tester.Account().wallet().soft_currency(), gold);
  EXPECT_EQ(tester.Account().progress_size(), 1) << "only the campaign that was won before";
}

TEST(TestersMenu, AWinByCommandAgainstAPersonChangesNoRating) {
  OnlineGame game;
  Tester tester(game);
  Contender other(game);
  for (Contender* each : {static_cast<Contender*>(&tester), &other}) each->UnlockVersus();
  for (Contender* each : {static_cast<Contender*>(&tester), &other}) each->SearchMatch();
  for (Contender* each : {static_cast<Contender*>(&tester), &other}) each->WaitUntilAt("RankedMatch");
  tester.Siege.WaitForCards();
  tester.ToggleMenu();
  tester.Click("Instantly End Game", "WIN");
  tester.ToggleMenu();
  for (Contender* each : {static_cast<Contender*>(&tester), &other}) {
    each->WaitForRewards();
    EXPECT_TRUE(each->IsAt(each == &other ? "Defeat" : "Victory"));
    EXPECT_EQ(each->Account().rating(), Contender::RATING);
  }
}

TEST(TestersMenu, ARestartKeepsWhatTheSwitchesHaveSet) {
  OnlineGame game;
  Tester tester(game);
  tester.ToggleMenu();
  for (const char* name : {"Antialiasing: auto", "Antialiasing: off", "Render scaling: Auto", "Render scaling: 1"}) {
    tester.Click(name);
  }
  for (int i = 0; i < 3; ++i) {
    tester.Click(fmt::format("Target Fps {}", tester.Application.GetScreen().TargetFrameRate()));
  }
  LoadBootScene();
  tester.Player().Wait(0.5);
  WaitForMainMenu(tester.Player());
  tester.ToggleMenu();
  EXPECT_EQ(tester.Application.GetScreen().TargetFrameRate(), 30);
  const DebugScreenRender& wanted = tester.Application.Global<DebugScreenRender>();
  EXPECT_EQ(std::pair(wanted.AntiAliasing, wanted.Scaling), std::pair(2, 0.75f));
}

TEST(TestersMenu, TheLogShowsFiltersAndExplains) {
  OnlineGame game;
  Tester tester(game, Draws::ForPictures);
  tester.Client.Use();
  for (int i = 0; i < 10'000; ++i) Log::Info("[Test] Line {}", i);
  Log::Warning("[Pinger] Round trip 640 ms");
  Log::Error("[ResourceManager] There is no asset \"badge_bear\"");
  tester.Client.Use().TakeErrors();
  tester.ToggleMenu();
  tester.Click("Log");
  tester.Player().Tap("Bar/Bottom");
  tester.Player().Wait(0.2);
  const auto texts = [&] { return tester.Player().ReadScreen(); };
  EXPECT_THAT(texts(), Contains(HasSubstr("badge_bear")));
  const auto lines = CurrentScene().FindComponents<DebugLogLine>();
  const auto line = std::ranges::find_if(lines, [](const Ref<DebugLogLine>& each) {
    return each->Owner().IsActive() && each->Message()->LogType == LogType::Error;
  });
  ASSERT_NE(line, lines.end());
  tester.Player().Tap(OnScreen(&(*line)->Owner()));
  tester.Player().Wait(0.1);
  EXPECT_THAT(texts(), Contains(HasSubstr("TestersMenu_TheLogShowsFiltersAndExplains_Test::TestBody")));
  tester.TakePicture("testers_log");
  tester.Player().Tap("Bar/Info");
  tester.Player().Tap("Bar/Warning");
  tester.Player().Wait(0.2);
  EXPECT_THAT(texts(), AllOf(Contains(HasSubstr("badge_bear")), Not(Contains(HasSubstr("640 ms")))));
  tester.Player().Tap("Bar/Warning");
  tester.Player().Tap("Bar/Search");
  tester.Player().Type("ROUND trip");
  tester.Player().Wait(0.2);
  EXPECT_THAT(texts(), AllOf(Contains(HasSubstr("640 ms")), Not(Contains(HasSubstr("badge_bear")))));
}

// Each of these ends its client, or what it shows.

TEST(TestersMenu, ResettingGivesANewAccountOrAnotherOne) {
  OnlineGame game;
  Tester tester(game);
  const std::string first = tester.Data().PlayerID();
  const std::string token = tester.Data().Data().AuthToken();
  tester.ToggleMenu();
  tester.Click("Reset All User Data");
  tester.Click("Reset");
  tester.Player().Wait(0.5);
  WaitForMainMenu(tester.Player());
  EXPECT_NE(tester.Data().PlayerID(), first);

  tester.ToggleMenu();
  tester.Click("Reset All User Data");
  tester.Enter("Items/input", token);
  tester.Click("Reset");
  tester.Player().Wait(0.5);
  WaitForMainMenu(tester.Player());
  EXPECT_EQ(tester.Data().PlayerID(), first);

  tester.ToggleMenu();
  tester.Click("Reset All User Data");
  tester.Enter("Items/input", "x");
  tester.Player().PressKey(Key::Backspace);
  tester.Click("Reset");
  tester.Player().Wait(0.5);
  WaitForMainMenu(tester.Player());
  EXPECT_NE(tester.Data().PlayerID(), first) << "an emptied field";
}

TEST(TestersMenu, ObjectsCanBeDestroyed) {
  OnlineGame game;
  Tester tester(game);
  tester.ToggleMenu();
  tester.Click("Destroy Object");
  tester.Click("main_menu");
  EXPECT_FALSE(tester.Player().Sees("MainMenu"));
  EXPECT_FALSE(tester.Player().Sees(OnScreen::Text("main_menu")));
}

TEST(TestersMenu, TheEngineCanBeClosed) {
  OnlineGame game;
  Tester tester(game);
  tester.Tap("MainMenu/Army");  // which saves the armies when it closes
  tester.Player().Wait(1);
  tester.ToggleMenu();
  tester.Click("Close Engine");
  EXPECT_FALSE(tester.Player().Sees("Paper"));
  EXPECT_FALSE(Services::Find<PlayerDataService>());
}

TEST(TestersMenuDeathTest, ATestCrashEndsTheProcess) {
  OnlineGame game;
  Tester tester(game);
  tester.ToggleMenu();
  EXPECT_DEATH(tester.Click("Test Crash Reporting"), "");
}

}  // namespace
}  // namespace game
