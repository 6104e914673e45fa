#include "client/menus/reveal/gacha_reward_screen.h"
#include "client/menus/seasons/league_rewards_screen.h"
#include "client/menus/seasons/season_screens.h"
#include "tests/client/client_app.h"
#include "tests/client/menus/matches/contender.h"
#include "tests/client/player/offline_player.h"

namespace game {
namespace {

using namespace std::chrono_literals;
using testing::AllOf;
using testing::Contains;
using testing::Ge;
using testing::Le;

/// The client learns of the league, as it does in the arena.
void JoinLeague(GameUser& user) {
  user.Client.Get<LeagueService>().UpdateCurrentLeague();
  user.Player().WaitUntil("the table arrives",
                          [&] { return user.Client.Get<LeagueService>().HasTableOfCurrentLeague(); });
}

/// Lets the time pass until that many seconds before the end of the season.
void SleepUntil(OnlineGame& game, GameUser& user, double secondsBeforeEnd) {
  const LeagueService& leagues = user.Client.Get<LeagueService>();
  const auto left = TimeRemaining(*leagues.CurrentLeague(), game.Server.Now());
  game.Step(std::chrono::duration<double>(left).count() - secondsBeforeEnd);
  game.RunFor(NetworkConnection::RECONNECT_WAIT_TIME + 1);
}

/// Through whatever lies over the main menu.
void GoOn(GameUser& user) {
  ScriptedPlayer& player = user.Player();
  for (int tries = 0; tries < 60 && !player.Sees("MainMenu/Versus"); ++tries) {
    player.Sees("reveal/Screen") ? user.SkipReveal() : player.PressBack();
    player.Wait(0.5);
  }
  player.WaitUntilUsable("MainMenu/Versus");
}

void TakePicturesAtRest(GameUser& user, const std::string& name) {
  user.Player().Wait(3);
  user.TakePictures(name);
}

TEST(Seasons, ASeasonEndsForAFighterForSomebodyWhoIsAwayAndForSomebodyIdle) {
  OnlineGame game;
  game.Server.Settings.BotDelay = 1s;
  game.Server.Restart();
  Contender fighter(game, Draws::ForPictures);
  Contender absent(game);
  Contender idle(game, Draws::ForPictures);
  for (Contender* each : {&fighter, &absent, &idle}) {
    each->UnlockVersus();
    JoinLeague(*each);
  }
  fighter.ShowSeasonsFrom(1);
  fighter.Tap("MainMenu/Versus");
  fighter.Expect("Season 1");
  fighter.Tap("Continue");
  for (Contender* each : {&fighter, &absent}) each->SearchMatch();
  for (Contender* each : {&fighter, &absent}) each->WaitUntilAt("RankedMatch");
  absent.Siege.WaitForCards();
  absent.GiveUp();
  for (Contender* each : {&fighter, &absent}) each->ReturnToMenu();

  SleepUntil(game, fighter, 30);
  absent.Client.Quit();
  fighter.SearchMatch();
  fighter.WaitUntilAt("RankedMatch");
  fighter.Player().WaitUntil(
      "the season ends", [] { return Services::Get<LeagueService>().HasCurrentLeagueEnded(); }, 30);
  fighter.GiveUp();
  fighter.WaitForRewards();
  const int32_t gems = fighter.Account().wallet().hard_currency();
  fighter.LeaveResult();
  fighter.Expect("Rank 1");
  TakePicturesAtRest(fighter, "season_end");
  EXPECT_THAT(fighter.Player().ReadScreen(), AllOf(Contains("End of Season 1"), Contains("50"), Contains("1,000")));
  fighter.Tap("Continue");
  fighter.Player().WaitFor("Keys");
  TakePicturesAtRest(fighter, "season_key_covered");
  fighter.Player().Tap(Vector2(640, 360));
  fighter.Expect("Crystal Key");
  TakePicturesAtRest(fighter, "season_key");
  fighter.Player().Tap(Vector2(640, 360));
  fighter.SkipReveal();
  fighter.Expect("Crystal Key");
  fighter.Player().Tap(Vector2(640, 360));
  fighter.Expect("Season 2");
  TakePicturesAtRest(fighter, "season_start");
  fighter.Tap("Continue");
  fighter.Player().WaitUntilUsable("Details/Play");
  // The key has up to ten more.
  EXPECT_THAT(fighter.Account().wallet().hard_currency() - gems, AllOf(Ge(55), Le(60)));

  idle.Expect("Unranked");
  TakePicturesAtRest(idle, "season_end_unranked");
  const std::string wallet = idle.Account().wallet().DebugString();
  idle.Tap("Continue");
  idle.Expect("Season 2");
  idle.Tap("Continue");
  idle.Player().WaitUntilUsable("MainMenu/Versus");
  EXPECT_EQ(idle.Account().wallet().DebugString(), wallet);

  absent.Relaunch();
  absent.Expect("Rank 2", 60);
  absent.Expect("500");
  GoOn(absent);
  absent.Client.Quit();
}

TEST(Seasons, APrizeIsPaidOnceWhereverItsClaimIsInterrupted) {
  OnlineGame game;
  GameUser user(game, {.Drawing = Draws::Never});
  user.ReachMenu();
  user.Edit([](server::Account& account) {
    Contender::AddWins(account, 0, 0, 2);
    GameUser::TakeDailyReward(account);
  });
  game.Server.Network().Faults = {.MinDelay = 100ms, .MaxDelay = 100ms};
  for (int step = 0; step < 20; ++step) {
    SCOPED_TRACE(step);
    JoinLeague(user);
    game.Server.Game().Db().Execute("UPDATE league_members SET played = 1");
    const int32_t gems = user.Account().wallet().hard_currency();
    SleepUntil(game, user, 20);
    user.Player().WaitFor("end/Screen", 30);
    user.Player().Wait(step / 2 * 0.1);
    if (step % 2 == 0) {
      user.Client.CutLinks();
    } else {
      user.Client.Kill();
      user.Relaunch();
      user.Player().WaitFor("MainMenu", 30);
      user.Player().WaitUntilGone("Splash");
      user.Player().Wait(1);
    }
    GoOn(user);
    user.Player().Wait(1);
    EXPECT_TRUE(user.Player().Sees("MainMenu/Versus"));
    EXPECT_THAT(user.Account().wallet().hard_currency() - gems, AllOf(Ge(55), Le(60)));
  }
}

TEST(Seasons, AnEndThatTheGameInterruptedIsShownAgain) {
  OnlineGame game;
  Contender user(game);
  user.UnlockVersus();
  JoinLeague(user);
  game.Server.Game().Db().Execute("UPDATE league_members SET played = 1");
  SleepUntil(game, user, 5);
  user.Expect("Rank 1", 30);
  const std::string wallet = user.Account().wallet().DebugString();
  user.Client.Kill();
  user.Restart();
  user.Expect("Rank 1", 60);
  user.Player().WaitFor(OnScreen::Text("1,000"));
  user.Tap("Continue");
  user.Player().WaitFor("Keys");
  user.Client.Kill();
  user.Restart();
  user.Player().WaitFor("reveal/Screen", 60);  // only the key is left
  user.SkipReveal();
  EXPECT_EQ(user.Account().wallet().DebugString(), wallet);
}

/// The season's screens, while the test plays the server.
class SeasonScreensTest : public testing::Test {
 protected:
  using Reward = dtos::inventory::GachaReward;

  static size_t CountCovered(const SceneObject& screen) {
    const auto cards = screen.GetComponentsInChildren<LeagueRewardDisplay>();
    return static_cast<size_t>(std::ranges::count_if(cards, [](const auto& card) { return !card->IsRewardVisible(); }));
  }

  ClientApp app_{{{"place.yaml", "{use: kit/screen.yaml, /News: {use: menus/seasons/news.yaml}}"}},
                 {.Register = OfflineConnection::Register}};
  ScriptedPlayer player_{*app_};
};

TEST_F(SeasonScreensTest, KeysAreOpenedOneByOneWhateverAnEarlierSeasonHasLeft) {
  FlowLayer& layer = app_.StartFlow(
      "test: {Start: {on: {Open: Keys}}, Keys: {do: [screen: menus/seasons/keys.yaml], on: {Complete: Done}}, Done: "
      "{}}");
  std::vector<Shared<Reward>> keys;
  for (const char* id : {"arena_1_alpha", "arena_1_gamma", "arena_1_gamma"}) {
    keys.push_back(std::make_shared<Reward>(server::FromYaml<Reward>(std::string("keyId: ") + id)));
  }
  layer.GetDataChannel()->Set(LeagueRewardsScreen::AVAILABLE_REWARDS_PARAMETER, MakeList(keys));
  layer.GetDataChannel()->Set(LeagueRewardsScreen::CURRENT_REWARD_PARAMETER, std::make_shared<const Reward>(*keys[2]));
  std::vector<Shared<Reward>> opened;
  layer.GetEventChannel()->Subscribe("OpenKey", &app_, [&](const EventData& data) {
    opened.push_back(data->Get(GachaRewardScreen::GACHA_REWARD_PARAMETER));
  });

  for (size_t i = 0; i < keys.size(); ++i) {
    layer.GetEventChannel()->SendEvent("Open");  // as when the reveal is over
    player_.Wait(0.5);
    const Ref<SceneObject> screen = player_.Find("Keys");
    EXPECT_EQ(CountCovered(*screen), keys.size() - i);
    player_.Tap(Vector2(640, 360));
    player_.Wait(0.5);
    EXPECT_EQ(CountCovered(*screen), keys.size() - i - 1);
    if (i == 1) app_.TakePicture("season_keys");
    player_.Tap(Vector2(640, 360));
    ASSERT_EQ(opened.size(), i + 1);
    EXPECT_EQ(opened.back(), keys[i]);
  }
  layer.GetEventChannel()->SendEvent("Open");
  player_.Wait(0.5);
  player_.Tap(Vector2(640, 360));
  EXPECT_TRUE(layer.FindNode("Done"));
}

TEST_F(SeasonScreensTest, TheEndHandsOnEachKeyAndWhatTheyGaveTogether) {
  FlowLayer& layer = app_.StartFlow("test: {Start: {on: {Open: End}}, End: {do: [screen: menus/seasons/end.yaml]}}");
  Shared<Reward> merged;
  layer.GetEventChannel()->Subscribe(
      "OpenKey", &app_, [&](const EventData& data) { merged = data->Get(GachaRewardScreen::GACHA_REWARD_PARAMETER); });
  layer.GetEventChannel()->SendEvent("Open");
  app_.Frames(2);
  app_.TakeErrors();  // there is no league to claim
  LeagueResult result;
  result.EndedLeague = std::make_shared<League>();
  for (const char* reward :
       {"{keyId: arena_1_beta, softCurrency: 90, units: [{unitId: raiders, count: 3}]}",
        "{keyId: gone, softCurrency: 10, units: [{unitId: ember, count: 1}, {unitId: raiders, count: 4}]}"}) {
    result.EarnedKeyContents.push_back(server::FromYaml<Reward>(reward));
  }
  const auto screen = app_->GetScene().FindComponents<LeagueEndScreen>().at(0);
  screen->SetData(std::make_shared<const LeagueResult>(result));
  screen->Close();
  EXPECT_EQ(layer.GetDataChannel()->Get(LeagueRewardsScreen::AVAILABLE_REWARDS_PARAMETER)->size(), 2U);
  ASSERT_TRUE(merged);
  EXPECT_EQ(
      ProtoUtils::ToJson(*merged),
      R"({"keyId":"arena_1_beta","softCurrency":100,"units":[{"unitId":"raiders","count":7},{"unitId":"ember","count":1}]})");
}

TEST_F(SeasonScreensTest, EachSeasonIsIntroducedOnce) {
  app_.StartFlow(
      "test: {Start: {on: {Main-Start: Place, LeagueStarted: Season/Introduction}}, Place: {do: [screen: place.yaml]},"
      " Season: {push: season}}");
  player_.Wait(1);
  for (const std::string season : {"3", "4"}) {
    Push<dtos::league::Player>(msgtypes::LeaguePlayerData, "{arena: 1, league: " + season + "}");
    Push<dtos::league::Leagues>(msgtypes::Leagues,
                                "list: {id: " + season + ", counter: " + season +
                                    ", secondsUntilEnd: 90000, rewards: [{keyTypes: [delta, Gamma]}]}");
    player_.WaitFor(OnScreen::Text("Season " + season));
    player_.Wait(2);
    EXPECT_THAT(player_.ReadScreen(), AllOf(Contains("Golden Key"), Contains("1d")));
    EXPECT_THAT(app_.TakeErrors(), testing::ElementsAre(testing::HasSubstr("unknown keytype 'delta'")));
    player_.Tap("Continue");
    player_.Wait(2);
    EXPECT_FALSE(player_.Sees("Continue"));
  }
}

}  // namespace
}  // namespace game
