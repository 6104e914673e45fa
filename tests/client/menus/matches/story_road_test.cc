#include <filesystem>

#include "client/battle/steps/game_flow_behaviour.h"
#include "client/battle/steps/game_preloading.h"
#include "client/menus/results/validate_flow_behaviour.h"
#include "engine/audio/audio_mixer.h"
#include "engine/localization/number_format.h"
#include "schemas/match_result.pb.h"
#include "schemas/protocol/connection.pb.h"
#include "schemas/sieges.pb.h"
#include "tests/client/menus/matches/contender.h"
#include "tests/server/small_game.h"

namespace game {

namespace {

using testing::Contains;
using testing::HasSubstr;

OnScreen MenuText(const std::string& text) { return OnScreen::Text(text).Inside("MainMenu"); }

TEST(StoryRoad, ANewPlayerWinsASiegeAndFindsItsRewardsInTheMenu) {
  OnlineGame game;
  Contender hero(game, Draws::ForPictures);
  const int32_t goldBefore = hero.Account().wallet().soft_currency();
  hero.TakePicture("road_menu_new");
  hero.Tap("MainMenu/Versus");
  hero.Player().WaitFor(OnScreen::Text("Win the first campaign").Inside("Ribbon"));
  hero.Player().PressBack();

  hero.Tap("MainMenu/Campaign");
  hero.Siege.WaitForCards();
  EXPECT_EQ(hero.Match()->ZozizData().uid(), "start_1");
  hero.Siege.PlayToTheEnd();
  hero.WaitForRewards();
  hero.TakePicture("road_victory");
  EXPECT_TRUE(hero.Player().Sees(OnScreen::Text("Victory!")));
  EXPECT_TRUE(hero.Player().Sees(OnScreen::Text("100").Inside("Rewards")));

  hero.Tap("Result/Continue");
  hero.Player().WaitFor(OnScreen::Text("Tap to continue").Inside("reveal"));
  hero.TakePicture("road_gate");
  hero.Player().Tap(Vector2(640, 30));
  hero.Player().WaitFor("Gold/Amount");

  hero.ReturnToMenu();
  const int32_t gold = hero.Account().wallet().soft_currency();
  EXPECT_GT(gold, goldBefore + 100);
  hero.Player().WaitFor(MenuText(FormatNumber(gold)));
  hero.Player().Wait(2);
  hero.Client.Use();
  const auto mixer = hero.Application.GetAssets().Load<AudioMixer>("sounds/mixer.yaml");
  EXPECT_FLOAT_EQ(mixer->GetGain(*mixer->FindGroup("Background")), mixer->GetGain(*mixer->FindGroup("Music")))
      << "the result's quiet ends with it";

  hero.Tap("MainMenu/Campaign");
  hero.Siege.WaitForCards();
  EXPECT_EQ(hero.Match()->ZozizData().uid(), "start_2");
  hero.Siege.PlayOneMove();
  hero.Player().Wait(1);
  hero.GiveUp();
  hero.WaitForRewards();
  hero.TakePicture("road_defeat");
  EXPECT_TRUE(hero.Player().Sees(OnScreen::Text("No spoils this time")));
  hero.ReturnToMenu();
  EXPECT_EQ(hero.Account().wallet().soft_currency(), gold);
}

TEST(StoryRoad, AnImpatientTapBringsOnAllRewardsBeforeTheNextOneLeaves) {
  OnlineGame game;
  Contender hero(game);
  hero.Edit([](server::Account& account) { Contender::AddWins(account, 0, 0, 1, 1); });
  hero.Tap("MainMenu/Campaign");
  hero.Siege.WaitForCards();
  hero.Siege.PlayToTheEnd();
  hero.Player().WaitFor("Result/Hint", 30);
  hero.Player().Wait(0.6);
  hero.Player().Tap(Vector2(640, 30));
  hero.Player().Wait(0.5);
  EXPECT_TRUE(hero.IsAt("Victory"));
  EXPECT_TRUE(hero.Player().Sees(OnScreen::Text("150").Inside("Rewards")));
  hero.ReturnToMenu();
}

TEST(StoryRoad, BeginsWithTheReplayOfAGreatSiegeAndGoesOnWhenThatEnds) {
  OnlineGame game;
  Contender hero(game, Draws::ForPictures);
  hero.Tap("MainMenu/Campaign");
  hero.Expect("On this island, quarrels are settled with siege engines.", 30);
  hero.Player().Wait(4);
  hero.Tap("TellOn");
  hero.Expect("Four houses build them, and none of them is ever wrong.");
  hero.Player().Wait(2);
  hero.TakePicture("road_introduction");
  const std::string line =
      "Soldiers in white have raised a gate on your meadow,\nand more of them step out of it every day.";
  hero.Expect(line, 30);
  hero.Tap("TellOn");  // it is still being written
  hero.Player().Wait(0.5);
  EXPECT_TRUE(hero.Player().Sees(OnScreen::Text(line)));
  hero.TakePicture("road_story");
  hero.Tap("TellOn");
  hero.Expect("It is time to close it.");
}

TEST(StoryRoad, ABattleThatNeverLoadsHasAWayOut) {
  OnlineGame game;
  Contender hero(game, Draws::ForPictures);
  hero.Tap("MainMenu/Campaign");
  hero.Expect("On this island, quarrels are settled with siege engines.", 30);
  for (; !hero.Player().Sees(OnScreen::Text("It is time to close it.")); hero.Player().Wait(1)) hero.Tap("TellOn");
  hero.Tap("TellOn");
  hero.Player().WaitFor("Preloading");
  CurrentScene().FindComponents<GamePreloading>().at(0)->Destroy();
  hero.Player().WaitFor(OnScreen::Text("This is taking longer than it should."), 40);
  hero.TakePicture("road_slow_loading");
  hero.Tap(OnScreen::Text("Restart"));
  hero.Player().WaitFor("MainMenu", 30);
}

TEST(StoryRoad, AWinThatCouldNotBeSubmittedIsPaidAfterARestart) {
  OnlineGame game;
  Contender hero(game);
  const int32_t gold = hero.Account().wallet().soft_currency();
  hero.Tap("MainMenu/Campaign");
  hero.Siege.WaitForCards();
  hero.Client.Network->IsOffline = true;
  hero.Client.CutLinks();
  hero.Siege.PlayToTheEnd();
  hero.Client.Use().TakeErrors();
  hero.Client.Kill();
  EXPECT_EQ(game.Server.GetAccount(hero.Id).wallet().soft_currency(), gold);

  hero.Client.Network->IsOffline = false;
  hero.Relaunch();
  hero.ReachMenu();
  game.RunFor(5);
  ASSERT_GT(hero.Account().wallet().soft_currency(), gold);
  EXPECT_EQ(hero.Account().progress(0).siegeswon(), 1);
}

/// A client that has just won the last siege of campaign 1, and a server whose answers the test gives.
class VictoryTest : public testing::Test {
 protected:
  VictoryTest() {
    hero_.Edit([](server::Account& account) {
      Contender::AddWins(account, 0, 0, 2);
      Contender::AddWins(account, 1, 0, 3, 3);
    });
    Services::Get<PlayerDataService>().SetOnGoingCampaign(1, 0);
    hero_.Tap("MainMenu/Campaign");
    hero_.Siege.WaitForCards();
    game_.Server.HoldsWork = true;
  }

  void Win() { End("Victory", GameFlowBehaviour::GameResultType::Victory, {}); }
  void End(const std::string& node, GameFlowBehaviour::GameResultType type, const core::MatchResult& result) {
    const auto record = std::make_shared<dtos::validation::MatchRecord>();
    record->set_matchid(MATCH);
    record->set_zozizdataid("embers_4");
    hero_.MainLayer().ActivateNode(
        node, "Game-Ended",
        std::make_shared<DataChannel>(
            DataChannel{{GameFlowBehaviour::RECORD_EVENT_DATA, record},
                        {GameFlowBehaviour::RESULT_TYPE_EVENT_DATA, type},
                        {GameFlowBehaviour::RESULT_EVENT_DATA, std::make_shared<core::MatchResult>(result)}}));
    game_.RunFor(0.2);
  }
  void Confirm(int32_t match, int32_t winner = 0) {
    dtos::validation::GameValidated verdict;
    verdict.set_id(match);
    verdict.mutable_result()->set_winningfaction(winner);
    verdict.set_haswon(winner == 0);
    verdict.set_clientandserverresultsequal(winner == 0);
    ServerConnection().Publish(msgtypes::GameValidated, verdict);
  }
  void Pay(int32_t gold, const std::string& key = "", const std::string& forge = "") {
    dtos::inventory::PlayReward reward;
    reward.set_softcurrency(gold);
    reward.set_hardcurrency(5);
    reward.set_keyid(key);
    reward.set_forgeid(forge);
    ServerConnection().Publish(msgtypes::PlayReward, reward);
  }
  /// Ends the answers to the request under way.
  void Acknowledge() {
    dtos::listener::Ack ack;
    ack.set_id(ServerConnection().RequestUnderWay().value());
    ServerConnection().Publish(msgtypes::Ack, ack);
    game_.RunFor(0.2);
  }

  static constexpr int32_t MATCH = 7;
  OnlineGame game_;
  Contender hero_{game_, Draws::ForPictures};
};

TEST_F(VictoryTest, ShowsOnlyItsOwnRewardsAndThenWhatTheCampaignHasOpened) {
  game_.Server.Game().EditAccount(hero_.Id,
                                  [](server::Account& account) { account.mutable_progress(1)->set_siegeswon(4); });
  hero_.Edit([](server::Account& account) { account.mutable_progress(1)->set_nextsiege(0); });
  Pay(111);  // a second copy of the last match's answer
  ServerConnection().SendMsg(msgtypes::ValidateGame, dtos::validation::ValidateGame());  // of an earlier match
  ServerConnection().Publish(msgtypes::GachaReward,
                             server::FromYaml<dtos::inventory::GachaReward>("{keyId: embers_alpha, softCurrency: 3}"));
  Win();
  Confirm(MATCH - 1);
  EXPECT_TRUE(std::filesystem::exists(hero_.Client.DeviceFolder() / "data/unconfirmed_win")) << "another win is lost";
  Pay(222);
  Acknowledge();
  Confirm(MATCH);
  hero_.Player().WaitFor("Result/Loading");
  Pay(1500, "embers_beta");
  Acknowledge();
  hero_.WaitForRewards();
  hero_.TakePicture("road_victory_key");
  EXPECT_TRUE(hero_.Player().Sees(OnScreen::Text("1,500").Inside("Rewards")));
  EXPECT_TRUE(hero_.Player().Sees("ForgesFull"));

  // A double tap leaves the next page there.
  for (int tap = 0; tap < 2; ++tap) {
    hero_.Tap("Result/Continue");
    hero_.Player().Wait(0.15);
  }
  hero_.Player().Wait(3);
  hero_.TakePicture("road_campaign_won");
  EXPECT_TRUE(hero_.Player().Sees("Completion/UnitsHeader"));
  hero_.LeaveResult();
  hero_.Tap("Back");
  hero_.SkipReveal();  // what the earlier match gave, and nobody has seen
  hero_.Player().WaitFor(MenuText("Choose a campaign"));
}

TEST_F(VictoryTest, SaysSoIfItPaysNothingBecauseTheOpponentHardlyPlayed) {
  Win();
  Confirm(MATCH);
  dtos::inventory::PlayReward nothing;
  nothing.set_hadidlebot(true);
  ServerConnection().Publish(msgtypes::PlayReward, nothing);
  Acknowledge();
  hero_.WaitForRewards();
  hero_.TakePicture("road_idle_opponent");
  EXPECT_TRUE(
      hero_.Player().Sees(OnScreen::Text("Your opponent hardly got to play, so this battle earns you nothing.")));
}

TEST_F(VictoryTest, AKeyLeadsToTheKeyMakerAndFromThereToTheNextSiege) {
  server::Account account = hero_.Account();
  hero_.Edit([&](server::Account& edited) { edited.mutable_forges(0)->set_keyid("embers_beta"); });
  Win();
  Confirm(MATCH);
  Pay(1500, "embers_beta", account.forges(0).id());
  Acknowledge();
  hero_.WaitForRewards();
  for (int page = 0; page < 2; ++page) {
    hero_.Tap("Result/Continue");
    hero_.Player().Wait(3);
  }
  hero_.WaitUntilAt("KeyMaker");
  hero_.Player().WaitFor("News");
  hero_.TakePicture("road_new_key");
  hero_.Tap(OnScreen::Text("Next siege"));
  hero_.Siege.WaitForCards();
}

TEST_F(VictoryTest, ADefeatIsExplainedByThePlayersOwnObjectives) {
  core::ObjectiveTime time;
  time.set_iscompleted(true);
  core::ObjectiveOutOfUnits units;
  units.set_iscompleted(true);
  core::MatchResult result;
  (*result.mutable_objectiveresults())[0].add_sobjectives()->PackFrom(time);
  (*result.mutable_objectiveresults())[1].add_sobjectives()->PackFrom(units);
  End("Defeat", GameFlowBehaviour::GameResultType::Defeat, result);
  hero_.Player().WaitFor(OnScreen::Text("Time ran out before every gate had fallen."));
}

TEST_F(VictoryTest, GivesUpWhenTheRewardNeverComes) {
  Win();
  Confirm(MATCH);
  game_.Step(ValidateFlowBehaviour::TIME_OUT - 1);
  EXPECT_TRUE(hero_.IsAt("Victory"));
  hero_.Tap("Confirm");
  hero_.WaitUntilAt("CampaignMap");
  EXPECT_THAT(hero_.Client.Use().TakeErrors(), testing::ElementsAre(HasSubstr("Match validation timed out")));
}

TEST_F(VictoryTest, RestartsWhenTheServerFindsAnotherWinner) {
  Win();
  Confirm(MATCH, 1);
  Acknowledge();
  hero_.Tap("ValidationError/Action");
  hero_.Player().WaitFor("Connecting");
  EXPECT_THAT(hero_.Client.Use().TakeErrors(), Contains(HasSubstr("server's WinningFaction 1 vs. client's")));
}

}  // namespace

}  // namespace game
