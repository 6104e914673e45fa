#include <cstdlib>
#include <random>

#include "client/battle/hud/cards/hud_command_sender.h"
#include "client/menus/leagues/league_rows.h"
#include "client/menus/results/reward_elements.h"
#include "client/menus/versus/pvp_connection_flow_behavior.h"
#include "engine/localization/number_format.h"
#include "schemas/protocol/account.pb.h"
#include "tests/client/menus/matches/contender.h"
#include "tests/seeds.h"

namespace game {

namespace {

using namespace std::chrono_literals;

/// Keeps the hash of every frame of a client's match, up to the one that decides it.
class HashRecorder {
 public:
  void Watch(const Ref<GameFacade>& match) {
    if (!match || std::exchange(match_, match) == match) return;
    Hashes.clear();
    isDecided_ = false;
    match->Controller().FrameSimulationFinished.Add<&HashRecorder::OnFrame>(this);
  }

  std::vector<uint64_t> Hashes;

 private:
  void OnFrame(GameModel& model, const ObjectStateBuffer&) {
    if (!isDecided_) Hashes.push_back(model.StateHash());
    isDecided_ = model.GameResult() != nullptr;
  }

  Ref<GameFacade> match_;
  bool isDecided_ = false;
};

/// Two players who may play Versus, and their server.
class Duel {
 public:
  explicit Duel(uint64_t seed = 1, Draws drawing = Draws::Never)
      : Game(seed),
        First(Game, drawing, std::bind_front(&Duel::Step, this)),
        Second(Game, Draws::Never, std::bind_front(&Duel::Step, this)) {
    First.UnlockVersus();
    Second.UnlockVersus();
  }

  void Search() {
    for (Contender* each : Both) each->SearchMatch();
  }
  void Meet() {
    Search();
    for (Contender* each : Both) each->WaitUntilAt("RankedMatch");
    for (Contender* each : Both) each->Siege.WaitForCards();
  }
  /// Breaks the player's links, and lets no new ones open for a while.
  void CutOff(size_t player, std::chrono::milliseconds duration) {
    Both[player]->Client.CutLinks();
    offlineUntil_[player] = Game.Server.Now() + duration;
  }
  /// The first player closes a popup with that title, and is in the arena.
  void ExpectNotice(const std::string& title, double limit = 45) {
    First.Player().WaitFor(OnScreen::Text(title), limit);
    First.Tap("Confirm");
    First.Player().WaitUntilUsable("Details/Play");
  }
  /// Shows that nothing is left of what went wrong before.
  void ExpectAGoodMatch() {
    Meet();
    for (Contender* each : Both) each->Siege.PlayOneMove();
    Second.GiveUp();
    First.WaitForRewards();
    Second.WaitForRewards();
    EXPECT_TRUE(First.Player().Sees("Rewards/Gain"));
    EXPECT_TRUE(First.IsAt("Victory") && Second.IsAt("Defeat"));
    EXPECT_EQ(Frames[0].Hashes, Frames[1].Hashes);
  }

  HashRecorder Frames[2];  // before the clients, whose matches call them
  OnlineGame Game;
  Contender First;
  Contender Second;
  Contender* const Both[2] = {&First, &Second};
  std::function<void()> EachStep;

 private:
  void Step(double seconds) {
    if (EachStep) EachStep();
    for (size_t i = 0; i < 2; ++i) Both[i]->Client.Network->IsOffline = Game.Server.Now() < offlineUntil_[i];
    Game.Step(seconds);
    for (size_t i = 0; i < 2; ++i) {
      if (Both[i]->Client.IsRunning()) Frames[i].Watch(Both[i]->Match());
    }
  }

  UtcTime offlineUntil_[2] = {};
};

/// Plays until the match is decided, or else until one player gives up after that many seconds.
void FightOverBadLinks(Duel& duel, std::mt19937_64& random, std::chrono::seconds length,
                       std::chrono::milliseconds maxCut) {
  const UtcTime end = duel.Game.Server.Now() + length;
  UtcTime nextCut = duel.Game.Server.Now() + random() % 5000 * 1ms;
  duel.EachStep = [&] {
    if (duel.Game.Server.Now() < nextCut) return;
    const std::chrono::milliseconds duration(random() % static_cast<uint64_t>(maxCut.count()));
    duel.CutOff(random() % 2, duration);
    nextCut = duel.Game.Server.Now() + duration + 10s + random() % 30 * 1s;
  };
  const auto isRunning = [&] { return duel.First.IsAt("RankedMatch") && duel.Second.IsAt("RankedMatch"); };
  while (isRunning() && duel.Game.Server.Now() < end) {
    for (Contender* each : duel.Both) each->Siege.PlayOneMove();
    duel.First.Player().Wait(0.1);
  }
  duel.EachStep = nullptr;

  // A player whose link is down sees nothing happen, and gives up again.
  Contender& quitter = *duel.Both[random() % 2];
  while (isRunning()) {
    quitter.Player().PressBack();
    quitter.Player().Wait(0.5);
    if (quitter.Player().Sees("Body/Forfeit") && quitter.IsAt("RankedMatch")) quitter.Player().Tap("Body/Forfeit");
    quitter.Player().Wait(2);
  }
}

void PlayRankedMatch(uint64_t seed, bool isLong) {
  Duel duel(seed);
  std::mt19937_64 random(seed);
  const int32_t goldBefore = duel.First.Account().wallet().soft_currency();
  duel.Game.Server.Network().Faults = {.MaxDelay = 400ms, .SplitsWrites = true, .StallChance = 0.003};
  duel.Meet();
  FightOverBadLinks(duel, random, isLong ? (seed % 4 == 0 ? 45s : 600s) : 12s, isLong ? 60s : 5s);

  // One more cut falls somewhere between a player's record and the server's answers.
  const size_t unlucky = random() % 2;
  duel.Both[unlucky]->Player().WaitUntil(
      "the match ends", [&] { return !duel.Both[unlucky]->IsAt("RankedMatch"); }, 120);
  duel.First.Player().Wait(static_cast<double>(random() % 900) / 1000);
  duel.CutOff(unlucky, random() % 4000 * 1ms);
  for (Contender* each : duel.Both) each->Player().WaitFor("Rewards/Gain", 150);
  duel.First.WaitForRewards();

  ASSERT_GT(duel.Frames[0].Hashes.size(), 100U);
  EXPECT_EQ(duel.Frames[0].Hashes, duel.Frames[1].Hashes);
  const bool isDraw = duel.First.IsAt("Draw");
  EXPECT_TRUE(isDraw ? duel.Second.IsAt("Draw") : duel.First.IsAt("Victory") != duel.Second.IsAt("Victory"));
  for (Contender* each : duel.Both) {
    const bool hasWon = each->IsAt("Victory");
    const int32_t change = isDraw ? 0 : hasWon ? 30 : -30;
    const int32_t gold = each->Account().wallet().soft_currency();
    const App::Scope scope(each->Application);
    EXPECT_TRUE(each->Player().Sees(OnScreen::Text(isDraw ? "±0" : hasWon ? "+30" : "-30").Inside("Rewards")));
    EXPECT_TRUE(hasWon ? each->Player().Sees(OnScreen::Text(FormatNumber(gold - goldBefore)).Inside("Rewards"))
                       : gold == goldBefore);
    each->LeaveResult();
    EXPECT_TRUE(each->IsAt("Arena"));
    each->Player().WaitFor(OnScreen::Text(FormatNumber(Contender::RATING + change)).Inside("Rating"));
    each->ReturnToMenu();
    EXPECT_EQ(each->Account().rating(), Contender::RATING + change);
    EXPECT_EQ(each->Account().wallet().soft_currency(), gold);
    each->Player().WaitFor(OnScreen::Text(FormatNumber(Contender::RATING + change)).Inside("Rating"));
    each->Player().WaitFor(OnScreen::Text(FormatNumber(gold)).Inside("Gold"));
    EXPECT_THAT(each->Client.LogLines, testing::Contains(testing::HasSubstr("validated succesfully")).Times(1));
  }
  if (isLong) fmt::print("seed {}: {} frames, {}\n", seed, duel.Frames[0].Hashes.size(), isDraw ? "drawn" : "won");
}

/// RANKED_SEEDS=100-199 plays those seeds, with cuts of up to a minute, and most of them to their natural end.
TEST(RankedRoad, TwoPlayersPlayTheSameMatchOverBadLinksAndArePaidOnce) {
  for (const unsigned seed : GetSeeds("RANKED_SEEDS", 2)) {
    SCOPED_TRACE(seed);
    EXPECT_NO_THROW(PlayRankedMatch(seed, std::getenv("RANKED_SEEDS") != nullptr));
    std::fflush(stdout);
  }
}

TEST(RankedRoad, AWinIsPaidAfterARestartIfTheGameEndsAtOnce) {
  OnlineGame game;
  Contender winner(game), loser(game);
  for (Contender* each : {&winner, &loser}) {
    each->UnlockVersus();
    each->SearchMatch();
  }
  for (Contender* each : {&winner, &loser}) {
    each->WaitUntilAt("RankedMatch");
    each->Siege.WaitForCards();
  }
  winner.Siege.PlayOneMove();
  loser.GiveUp();
  winner.WaitUntilAt("Victory");
  winner.Client.Kill();
  const int32_t gold = game.Server.GetAccount(winner.Id).wallet().soft_currency();
  winner.Restart();
  winner.ReachMenu();
  game.RunFor(10);
  EXPECT_GT(winner.Account().wallet().soft_currency(), gold);
  EXPECT_EQ(winner.Account().rating(), Contender::RATING + 30);
}

TEST(RankedRoad, APlayerWhomNobodyJoinsMeetsABotAndSeesTheLeague) {
  Duel duel(1, Draws::ForPictures);
  Contender& player = duel.First;
  for (Contender* each : duel.Both) {
    each->Client.Use();
    Services::Get<LeagueService>().RegisterToLeague();
  }
  player.TakePicture("road_menu");
  player.SearchMatch();
  player.Player().Wait(1);
  player.TakePicture("road_search");
  player.WaitUntilAt("MeetOpponent");
  player.Player().Wait(1);
  player.TakePicture("road_opponents");
  EXPECT_TRUE(player.Player().Sees("Rival/Name"));
  EXPECT_TRUE(player.Player().Sees("Tip/Texts"));
  player.WaitUntilAt("RankedMatch");
  player.Siege.WaitForCards();
  EXPECT_FALSE(player.Player().Sees("Tip")) << "it would cover the running match";
  player.Player().Wait(5);
  player.GiveUp();
  player.WaitForRewards();
  player.TakePicture("road_ranked_defeat");
  EXPECT_LT(player.Account().rating(), Contender::RATING);
  player.Tap("Result/Continue");
  player.Player().WaitFor("League/Rank");
  player.TakePicture("road_league");
  player.ReturnToMenu();
}

TEST(RankedRoad, ADrawChangesNoRating) {
  Duel duel(1, Draws::ForPictures);
  duel.First.Edit([](server::Account& account) { account.add_tags("debug"); });
  duel.Meet();
  duel.First.Match()->HumanPlayer().RecordCommand(core::DebugDrawCommand());
  for (Contender* each : duel.Both) {
    each->WaitForRewards(10);
    EXPECT_TRUE(each->IsAt("Draw") && each->Player().Sees(OnScreen::Text("±0")));
    EXPECT_EQ(each->Account().rating(), Contender::RATING);
  }
  duel.First.TakePicture("road_draw");
  duel.First.ReturnToMenu();
}

TEST(RankedRoad, AVictoryThatCameTooSoonSaysWhyItPaysNothing) {
  Duel duel(1, Draws::ForPictures);
  duel.Game.Server.Settings.ShortestPaidMatch = 40s;
  duel.Game.Server.Restart();
  duel.Game.RunFor(10);
  duel.Meet();
  duel.Second.GiveUp();
  duel.First.WaitForRewards();
  EXPECT_TRUE(duel.First.Player().Sees(OnScreen::Text("The battle was over too soon to earn you anything.")));
  EXPECT_TRUE(duel.First.Player().Sees(OnScreen::Text("±0")));
  duel.First.TakePicture("road_too_soon");
  duel.First.ReturnToMenu();
}

TEST(RankedRoad, AfterTheSeasonTheResultWaitsForNoTable) {
  Duel duel;
  duel.First.Client.Use();
  LeagueService& leagues = Services::Get<LeagueService>();
  leagues.RegisterToLeague();
  duel.First.Player().Wait(1);
  duel.Game.Step(static_cast<double>(leagues.CurrentLeague()->Message.secondsuntilend()) - 45);
  duel.First.Player().Wait(10);
  duel.Meet();
  duel.First.Player().WaitUntil(
      "the season ends", [&] { return leagues.HasCurrentLeagueEnded(); }, 60);
  duel.First.GiveUp();
  duel.First.WaitForRewards(8);
  EXPECT_TRUE(duel.First.Player().Sees(OnScreen::Text("-30")));
}

TEST(RankedRoad, TheResultShowsThePlayersNeighboursInTheLeague) {
  OnlineGame game;
  Contender player(game);
  const std::pair<int, std::vector<int>> cases[] = {{1, {1, 2, 3}}, {4, {3, 4, 5}}, {10, {8, 9, 10}}, {-1, {}}};
  for (const auto& [ownRank, expected] : cases) {
    const auto league = std::make_shared<League>();
    for (int rank = 1; rank <= 10; ++rank) {
      dtos::league::LeagueMember* member = league->Message.add_members();
      member->set_rank(rank);
      member->set_playerid(rank == ownRank ? player.Id : "other");
    }
    const auto element =
        player.Client.Use().Spawn("menus/results/rewards/rating.yaml")->GetComponent<ResultsPvpReward>();
    element->SetData(30, league);
    EXPECT_EQ(element->OnTap(), expected.empty());
    std::vector<int> shown;
    for (const auto& row : element->GetComponentsInChildren<LeaderboardEntryDisplay>()) {
      shown.push_back(row->Data().rank());
      EXPECT_EQ(row->Highlighted(), shown.back() == ownRank);
    }
    EXPECT_EQ(shown, expected);
    EXPECT_TRUE(element->OnTap());
  }
}

TEST(RankedRoad, SaysWhyNoMatchCanBegin) {
  Duel duel;
  Contender& player = duel.First;
  player.Client.Use();
  const auto expectRefusal = [&](const std::string& title) {
    player.OpenArena();
    player.Tap("Details/Play");
    duel.ExpectNotice(title);
  };

  duel.Game.Server.Settings.RelayPort = 1;
  duel.Game.Server.Restart();
  player.Player().Wait(4);
  expectRefusal("Connection problem");

  duel.Game.Server.Settings.MaxMatches = 0;
  duel.Game.Server.Restart();
  player.Player().Wait(4);
  expectRefusal("Connection problem");

  dtos::account::Notification maintenance;
  maintenance.set_type(dtos::account::Notification::NOTIFICATION_MAINTENANCE_5_MIN);
  ServerConnection().Publish(msgtypes::Notification, maintenance);
  expectRefusal("Maintenance ahead");

  Services::Get<PlayerDataService>().ActiveArmy()->Slots().back().Equip(nullptr);
  player.Tap("Details/Play");
  player.Player().WaitFor(OnScreen::Text("Army incomplete").Inside("Ribbon"));
  player.Tap(OnScreen::Text("Build army"));
  player.Player().WaitFor("Library");
  player.Player().PressBack();
  player.WaitUntilAt("Arena", 1);
}

TEST(RankedRoad, WithoutAConnectionTheSearchBeginsWhenItIsBack) {
  Duel duel;
  duel.Game.Server.Settings.BotDelay = 1s;
  duel.Game.Server.Restart();
  duel.First.Player().Wait(4);
  duel.First.OpenArena();
  duel.CutOff(0, 6s);
  duel.First.Player().Wait(1);
  duel.First.SearchMatch();
  duel.First.Player().WaitFor(OnScreen::Text("Connection lost"));
  duel.First.WaitUntilAt("RankedMatch", 30);
  duel.First.Siege.WaitForCards();
  duel.First.GiveUp();
  duel.First.WaitForRewards();
}

TEST(RankedRoad, ACancelAtAnyMomentLeadsBackOrIntoTheMatch) {
  Duel duel;
  duel.Game.Server.Settings.BotDelay = 1s;
  duel.Game.Server.Restart();
  duel.First.Player().Wait(4);
  duel.Game.Server.Network().Faults = {.MinDelay = 100ms, .MaxDelay = 100ms};
  Contender& player = duel.First;
  int cancelled = 0, tooLate = 0;
  // Before the server has answered, in its queue, crossing the match's data, during the login, and on the relay.
  for (const double delay : {0.05, 0.3, 0.9, 1.1, 1.3, 1.5}) {
    SCOPED_TRACE(delay);
    player.SearchMatch();
    player.Player().Wait(delay);
    player.Player().PressBack();
    player.Player().WaitUntil("it goes on", [&] { return player.IsAt("Arena") || player.IsAt("LoadRankedMatch"); });
    if (player.IsAt("Arena")) {
      ++cancelled;
      player.Player().Wait(2);
      EXPECT_EQ(duel.Game.Server.Relay().MatchCount(), 0U);
    } else {
      ++tooLate;
      duel.CutOff(0, 0s);
      duel.ExpectNotice("No match");
      player.Player().Wait(16);  // who has missed a match isn't found the next one at once
    }
  }
  EXPECT_EQ(cancelled, 3);
  EXPECT_EQ(tooLate, 3);
  EXPECT_EQ(player.Account().rating(), Contender::RATING);
}

TEST(RankedRoad, ASearchEndsWithTheFocusOrTheLinkAndLeavesNobodyInTheQueue) {
  Duel duel;
  Contender& player = duel.First;
  const std::function<void()> interruptions[] = {
      [&] { player.Tap("Search/Cancel"); },
      [&] { player.Application.SetFocus(false); },
      [&] { duel.CutOff(0, 1s); },
      [&] {  // the answer to the cancel is lost
        player.Player().PressBack();
        duel.CutOff(0, 1s);
      },
  };
  duel.Game.Server.Network().Faults = {.MinDelay = 200ms, .MaxDelay = 200ms};
  for (const auto& interrupt : interruptions) {
    player.SearchMatch();
    interrupt();
    player.WaitUntilAt("Arena", 2);
    player.Application.SetFocus(true);
    player.Player().Wait(17);
    EXPECT_EQ(duel.Game.Server.Relay().MatchCount(), 0U);
  }
}

TEST(RankedRoad, AnOpponentWhoNeverComesOrNeverGetsReadyCostsNothing) {
  for (const char* lastNode : {"Search", "LoadRankedMatch"}) {
    SCOPED_TRACE(lastNode);
    Duel duel;
    duel.Game.Server.Network().Faults = {.MinDelay = 100ms, .MaxDelay = 100ms};
    duel.Search();
    duel.Second.WaitUntilAt(lastNode);
    for (const auto& wire : duel.Second.Client.Network->Wires) wire->Stall(server::Wire::CLIENT);
    duel.Second.Client.Network->Wires.back()->Stall(server::Wire::SERVER, duel.Second.IsAt("LoadRankedMatch"));
    duel.ExpectNotice("No match");
    EXPECT_EQ(duel.First.Account().rating(), Contender::RATING);

    duel.CutOff(1, 0s);
    duel.Second.Player().Wait(5);
    if (!duel.Second.IsAt("Arena")) duel.Second.Tap("Confirm");
    duel.ExpectAGoodMatch();
  }
}

TEST(RankedRoad, AnOpponentWhoLeavesForGoodLosesAndIsToldAfterTwoMinutes) {
  Duel duel;
  duel.Meet();
  duel.CutOff(1, 1h);
  duel.First.Siege.PlayToTheEnd();
  duel.First.WaitForRewards();
  EXPECT_TRUE(duel.First.IsAt("Victory"));
  duel.First.ReturnToMenu();
  EXPECT_GT(duel.First.Account().rating(), Contender::RATING);
  EXPECT_LT(duel.Second.Account().rating(), Contender::RATING);

  duel.Game.Step(PvPConnectionFlowBehavior::ABORT_TIMEOUT);
  duel.Second.Player().WaitFor(OnScreen::Text("Connection problem"));
}

TEST(RankedRoad, ACardThatIsPlayedAsTheLinkBreaksArrivesLateAndStartsTheRecharge) {
  for (const bool isOnItsWay : {true, false}) {
    SCOPED_TRACE(isOnItsWay ? "on its way when the link breaks" : "played while the link is down");
    Duel duel;
    duel.Meet();
    Contender& player = duel.First;
    const Fixed before = player.Match()->HumanPlayer().NextUnitDeploymentTime;
    isOnItsWay ? player.Client.Network->Wires.back()->Stall(server::Wire::SERVER) : duel.CutOff(0, 5s);
    player.Siege.PlayOneMove();
    player.Player().Wait(0.2);
    duel.CutOff(0, 5s);

    const auto hasArrived = [&] { return player.Match()->HumanPlayer().NextUnitDeploymentTime > before; };
    EXPECT_NO_THROW(player.Player().WaitUntil("the unit arrives", hasArrived, 15));
    player.Player().Wait(0.5);
    EXPECT_TRUE(player.Siege.Hud()->IsRecharging());

    player.GiveUp();
    for (Contender* each : duel.Both) each->WaitUntilAt(each == &player ? "Defeat" : "Victory");
    EXPECT_EQ(duel.Frames[0].Hashes, duel.Frames[1].Hashes);
  }
}

TEST(RankedRoad, TheResultsOutlastALongCutAtTheEndOfTheMatch) {
  Duel duel;
  duel.Meet();
  duel.Game.Server.HoldsWork = true;
  duel.Second.GiveUp();
  duel.First.WaitUntilAt("Victory");
  duel.Second.WaitUntilAt("Defeat");
  duel.CutOff(0, 70s);
  duel.CutOff(1, 70s);
  duel.Game.Server.HoldsWork = false;
  duel.First.Player().WaitFor(OnScreen::Text("+30"), 80);
  duel.Second.Player().WaitFor(OnScreen::Text("-30"));
  EXPECT_FALSE(duel.Second.Player().Sees(OnScreen::Text("No spoils this time")));
  for (Contender* each : duel.Both) each->ReturnToMenu();
}

TEST(RankedRoad, AMatchGoesOnAfterTheServerRestarts) {
  Duel duel;
  duel.Meet();
  for (Contender* each : duel.Both) each->Siege.PlayOneMove();
  duel.Game.Server.Restart();
  for (Contender* each : duel.Both) each->Siege.PlayOneMove();  // these inputs wait for the relay
  duel.First.Player().Wait(10);
  duel.Second.GiveUp();
  duel.First.WaitForRewards();
  EXPECT_TRUE(duel.First.IsAt("Victory") && duel.First.Player().Sees(OnScreen::Text("+30")));
  EXPECT_EQ(duel.Frames[0].Hashes, duel.Frames[1].Hashes);
}

TEST(RankedRoad, AMatchThatIsGoneAfterARestartEndsAndTheNextOneStartsClean) {
  Duel duel;
  duel.Meet();
  duel.Game.Server.Stop();
  std::filesystem::remove_all(duel.Game.Server.Settings.MatchFolder);
  duel.Game.Server.Restart();
  duel.ExpectNotice("Match is over");
  duel.Second.Tap("Confirm");
  EXPECT_EQ(duel.First.Account().rating(), Contender::RATING);
  duel.ExpectAGoodMatch();
}

}  // namespace

}  // namespace game
