#include <map>

#include "base/files.h"
#include "schemas/server/ranked_match.pb.h"
#include "server/standings.h"
#include "tests/server/server_fixture.h"

namespace game::server {
namespace {

using dtos::league::PlayerEloChanged;
using dtos::matchmake::PvPMatchData;
using dtos::multiplayer::MultiplayerStatusChange;

class RankedTest : public ServerTest {
 protected:
  void SetUp() override {
    // These clients don't ping.
    Server.Settings.Limits.IdleTimeout = Server.SettingsOfRelay.Limits.IdleTimeout = 1000h;
    Server.Restart();
  }

  void PlayRankedMatch(TestClient& winner, TestClient& loser) {
    std::vector<Duelist> duel = StartMatch({&winner, &loser});
    Command(duel[1], core::ForfeitCommand());
    for (Duelist& each : duel) each.Main.Ask(msgtypes::ValidateGame, PlayOut(each));
  }

  static std::string JoinLeague(TestClient& client) {
    client.Ask(msgtypes::LeagueAssign, dtos::league::AssignLeague());
    return client.Last<dtos::league::Player>().league();
  }
  static dtos::league::League GetTable(TestClient& client, const std::string& id) {
    client.Ask(msgtypes::LeagueQuery, FromYaml<dtos::league::QueryLeague>("leagueID: " + id));
    return client.Last<dtos::league::Leagues>().list(0);
  }
  void EndSeason(TestClient& client, const std::string& id, std::chrono::seconds early = 0s) {
    Server.Step(std::chrono::seconds(GetTable(client, id).secondsuntilend()) - early);
  }
};

TEST_F(RankedTest, MatchesNearRatingsFirstAndGivesTheRestABot) {
  TestClient& low = NewRankedPlayer(0);
  TestClient& middle = NewRankedPlayer(300);
  TestClient& near = NewRankedPlayer(350);
  TestClient& high = NewRankedPlayer(2000);
  TestClient& far = NewRankedPlayer(520);
  const UtcTime start = Server.Now();
  for (TestClient* client : {&low, &middle, &high, &near}) EnterQueue(*client);
  EXPECT_TRUE(low.Last<dtos::matchmake::PvPMatchmakeResult>().wait());
  const auto await = [&](TestClient& client) {
    client.Await(msgtypes::PvPMatchData);
    return std::chrono::floor<std::chrono::seconds>(Server.Now() - start);
  };
  EXPECT_EQ(await(near), 0s);
  EXPECT_EQ(near.Last<PvPMatchData>().matchid(), middle.Last<PvPMatchData>().matchid());
  EXPECT_NE(near.Last<PvPMatchData>().sessionid(), middle.Last<PvPMatchData>().sessionid());
  Server.RunFor(5s);
  EnterQueue(far);
  EXPECT_EQ(await(far), 9s);  // the window has grown to 550, as long as the first of the two has waited
  EXPECT_EQ(far.Last<PvPMatchData>().arenaid(), "low_arena");
  EXPECT_FALSE(far.Last<PvPMatchData>().bots());
  EXPECT_EQ(await(high), 10s);
  EXPECT_EQ(high.Last<PvPMatchData>().arenaid(), "high_arena");
  EXPECT_TRUE(high.Last<PvPMatchData>().bots());
}

TEST_F(RankedTest, MatchesOnlyThoseWhoMayPlayAndStillWant) {
  TestClient& beginner = NewPlayer();
  TestClient& unarmed = NewRankedPlayer();
  Edit(unarmed, [](Account& account) { account.mutable_armies(0)->mutable_slots(0)->clear_unitid(); });
  for (TestClient* client : {&beginner, &unarmed}) {
    EnterQueue(*client);
    EXPECT_EQ(ProtoUtils::ToJson(client->Last<dtos::matchmake::PvPMatchmakeResult>()), "{}");
  }
  TestClient& cancels = NewRankedPlayer();
  EnterQueue(cancels);
  EnterQueue(cancels);
  EXPECT_THAT(cancels.Ask(msgtypes::PvPCancelMatchmake, dtos::matchmake::PvPCancelMatchmake()),
              ElementsAre(msgtypes::PvPCancelMatchmakeResult));
  TestClient& drops = NewRankedPlayer();
  EnterQueue(drops);
  Reconnect(drops);
  Server.RunFor(11s);
  EXPECT_EQ(Server.Game().Matches().Count(), 0);
}

TEST_F(RankedTest, AMatchThatNeverStartsIsCalledOffAndNotRated) {
  enum class Opponent { NeverComes, NeverGetsReady, Leaves };
  for (const Opponent behaviour : {Opponent::NeverComes, Opponent::NeverGetsReady, Opponent::Leaves}) {
    TestClient& player = NewRankedPlayer(100);
    TestClient& opponent = NewRankedPlayer();
    FindMatch({&player, &opponent});
    TestClient& relay = JoinRelay(player).Relay;
    const UtcTime start = Server.Now();
    if (behaviour != Opponent::NeverComes) {
      TestClient& other = JoinRelay(opponent).Relay;
      // Twice, for a client that wasn't listening yet.
      relay.Await(msgtypes::MultiplayerPlayersConnected);
      relay.Await(msgtypes::MultiplayerPlayersConnected);
      relay.Send(msgtypes::MultiplayerClientReady, dtos::multiplayer::ClientReady());
      if (behaviour == Opponent::Leaves) other.Disconnect();
    }
    relay.WaitFor([&] { return !relay.IsConnected(); });
    EXPECT_THAT(relay.Received, ElementsAre(msgtypes::MultiplayerMatchStartTimeout));
    EXPECT_EQ(Server.Now() - start < 5s, behaviour == Opponent::Leaves);
    Server.RunFor(1s);
    EXPECT_THAT(Server.Game().Matches().GetHeldBack(), ElementsAre(opponent.PlayerId));
    Server.RunFor(10s);
    EXPECT_EQ(AccountOf(player).rating(), 100);
    EXPECT_EQ(Server.Game().Matches().Count() + Server.Relay().MatchCount(), 0);
  }
}

TEST_F(RankedTest, WhoStaysAwayWaitsLongerEachTimeAndDoesntKeepOthersFromMeeting) {
  TestClient& absentee = NewRankedPlayer();
  TestClient& first = NewRankedPlayer();
  TestClient& second = NewRankedPlayer();
  FindMatch({&absentee, &first});
  TestClient& relay = JoinRelay(first).Relay;
  EnterQueue(second);
  EnterQueue(absentee);
  relay.Await(msgtypes::MultiplayerMatchStartTimeout);
  EXPECT_FALSE(second.Has(msgtypes::PvPMatchData));
  FindMatch({&first, &second});
  EXPECT_EQ(first.Last<PvPMatchData>().matchid(), second.Last<PvPMatchData>().matchid());

  const auto search = [&] {
    const UtcTime start = Server.Now();
    EnterQueue(absentee);
    absentee.Await(msgtypes::PvPMatchData);
    return std::chrono::floor<std::chrono::seconds>(Server.Now() - start) - Server.Settings.BotDelay;
  };
  absentee.Await(msgtypes::PvPMatchData);
  EXPECT_EQ(search(), 17s);  // two of them belong to the match before, which the player may still come to
  EXPECT_EQ(search(), 47s);
  Duelist player = JoinMatch({&absentee})[0];
  Command(player, core::ForfeitCommand());
  absentee.Ask(msgtypes::ValidateGame, PlayOut(player));
  EXPECT_EQ(search(), 0s);
}

TEST_F(RankedTest, WhoWasLetDownTwiceGetsABotAtOnce) {
  TestClient& client = NewRankedPlayer();
  for (int i = 0; i < 2; ++i) {
    TestClient& absentee = NewRankedPlayer();
    FindMatch({&client, &absentee});
    TestClient& relay = JoinRelay(client).Relay;
    EnterQueue(absentee);
    relay.Await(msgtypes::MultiplayerMatchStartTimeout);
    absentee.Ask(msgtypes::PvPCancelMatchmake, dtos::matchmake::PvPCancelMatchmake());
  }
  const UtcTime start = Server.Now();
  FindMatch({&client});
  EXPECT_TRUE(client.Last<PvPMatchData>().bots());
  EXPECT_LT(Server.Now() - start, 1s);
}

TEST_F(RankedTest, WhoWaitedLongInVainGetsABotAtOnce) {
  TestClient& client = NewRankedPlayer();
  TestClient& late = NewRankedPlayer();
  FindMatch({&client, &late});
  Duelist player = JoinRelay(client);
  Server.RunFor(28s);
  JoinRelay(late);
  player.Relay.Await(msgtypes::MultiplayerPlayersConnected);
  player.Relay.Send(msgtypes::MultiplayerClientReady, dtos::multiplayer::ClientReady());
  player.Relay.Await(msgtypes::MultiplayerMatchStartTimeout);
  const UtcTime start = Server.Now();
  FindMatch({&client});
  EXPECT_TRUE(client.Last<PvPMatchData>().bots());
  EXPECT_LT(Server.Now() - start, 1s);
}

TEST_F(RankedTest, ASecondSearchThatIsTakenBackLeavesTheMatchAlone) {
  TestClient& first = NewRankedPlayer();
  TestClient& second = NewRankedPlayer();
  FindMatch({&first, &second});
  EnterQueue(first);  // a broken connection has held up this request
  Server.RunFor(1s);
  first.Ask(msgtypes::PvPCancelMatchmake, dtos::matchmake::PvPCancelMatchmake());
  JoinMatch({&first, &second});
}

TEST_F(RankedTest, WhoComesAtTheLastMomentDoesntMakeTheOtherOneAnAbsentee) {
  TestClient& punctual = NewRankedPlayer();
  TestClient& late = NewRankedPlayer();
  FindMatch({&punctual, &late});
  TestClient& relay = JoinRelay(punctual).Relay;
  Server.RunFor(28s);
  JoinRelay(late).Relay.Send(msgtypes::MultiplayerClientReady, dtos::multiplayer::ClientReady());
  relay.Await(msgtypes::MultiplayerPlayersConnected);
  Server.RunFor(5s);  // the real client shows the opponents for as long before it is ready
  relay.Send(msgtypes::MultiplayerClientReady, dtos::multiplayer::ClientReady());
  relay.Await(msgtypes::MultiplayerMatchStart);
}

TEST_F(RankedTest, AfterAWaitPlayersStillMeetOnlyNearRatings) {
  TestClient& strong = NewRankedPlayer(2000);
  TestClient& weak = NewRankedPlayer(0);
  FindMatch({&strong});  // to which the player doesn't come
  EnterQueue(strong);
  EnterQueue(weak);
  strong.Await(msgtypes::PvPMatchData);
  EXPECT_TRUE(strong.Last<PvPMatchData>().bots());
}

TEST_F(RankedTest, RelaysEveryFrameOnTimeWithInputsWhereTheyBelong) {
  Duelist player = StartMatch({&NewRankedPlayer()})[0];
  Server.RunUntil([&] { return player.Relay.Frames.contains(8); });
  const auto send = [&](int32_t frame, int32_t number, const GameCommand& command, int copies = 1) {
    core::MultiplayerInput input = MakeInput(frame, number, command);
    while (input.input().scommands_size() < copies) *input.mutable_input()->add_scommands() = PackCommand(command);
    input.mutable_input()->add_scommands()->set_value("junk");
    player.Relay.Send(msgtypes::MultiplayerInput, input);
  };
  send(3, 0, DeployKnight());  // late
  send(11, 0, DeployKnight());
  send(11, 0, DeployKnight());  // twice
  send(11, 1, DeployKnight());  // for the bot
  send(12, 1, core::ForfeitCommand());
  send(1'000'000, 0, DeployKnight(), 200);
  Server.RunFor(10s);

  EXPECT_EQ(player.Relay.Frames.size(), 89);
  EXPECT_EQ(player.Relay.Frames.rbegin()->first, 88);
  std::vector<std::string> inputs;
  for (const auto& [number, frame] : player.Relay.Frames) {
    for (const std::string& bytes : frame.input()) {
      const auto input = ParseUntrusted<core::MultiplayerInput>(bytes).input();
      inputs.push_back(fmt::format("{}: player {} x{}", number, input.playernumber(), input.scommands_size()));
    }
  }
  EXPECT_THAT(inputs, ElementsAre("9: player 0 x1", "11: player 0 x1", "11: player 1 x1", "13: player 0 x128"));
}

TEST_F(RankedTest, RatesBothPlayersAndPaysTheWinnerOnce) {
  TestClient& winner = NewRankedPlayer(480);
  TestClient& loser = NewRankedPlayer(480);
  JoinLeague(winner);
  std::vector<Duelist> duel = StartMatch({&winner, &loser});
  Command(duel[0], DeployKnight());
  const auto won = PlayOut(duel[0]);
  EXPECT_THAT(loser.Ask(msgtypes::ValidateGame, PlayOut(duel[1])),
              ElementsAre(msgtypes::GameValidated, msgtypes::LeaguePlayerEloChanged, msgtypes::Leagues,
                          msgtypes::InAppPurchases, msgtypes::Forges, msgtypes::ProgressKeys));
  EXPECT_EQ(loser.Last<PlayerEloChanged>().delta(), -30);
  EXPECT_EQ(AccountOf(winner).rating(), 510);
  winner.Await(msgtypes::LeaguePlayerData);  // at once, because this player's game may have ended without a record
  EXPECT_EQ(winner.Last<dtos::league::Player>().elo(), 510);

  Server.Restart();
  Reconnect(winner);
  EXPECT_THAT(winner.Ask(msgtypes::ValidateGame, won),
              ElementsAre(msgtypes::GameValidated, msgtypes::LeaguePlayerEloChanged, msgtypes::Leagues,
                          msgtypes::InAppPurchases, msgtypes::WalletBalance, msgtypes::Units, msgtypes::Forges,
                          msgtypes::ProgressKeys, msgtypes::PlayReward));
  const auto change = winner.Last<PlayerEloChanged>();
  EXPECT_EQ(std::tuple(change.elo(), change.delta(), change.arena()), std::tuple(510, 30, 2));
  EXPECT_EQ(winner.Last<dtos::league::Leagues>().list(0).members(0).elo(), 510);
  EXPECT_EQ(winner.Last<dtos::inventory::PlayReward>().forgeid(), "PvP_1");

  const Account paid = AccountOf(winner);
  EXPECT_EQ(paid.wallet().soft_currency(), 150);
  winner.Ask(msgtypes::ValidateGame, won);
  EXPECT_TRUE(AreEqual(AccountOf(winner), paid));

  // Match numbers go on after a restart. Falling below the arena's minimum doesn't demote yet.
  Reconnect(loser);
  PlayRankedMatch(loser, winner);
  EXPECT_EQ(std::tuple(AccountOf(winner).rating(), AccountOf(winner).arena()), std::tuple(475, 2));
  PlayRankedMatch(loser, winner);
  EXPECT_EQ(std::tuple(AccountOf(winner).rating(), AccountOf(winner).arena()), std::tuple(446, 1));
}

TEST_F(RankedTest, AMatchThatIsGivenUpAtOncePaysNothingAndStillCostsRating) {
  Server.Settings.ShortestPaidMatch = 40s;
  Server.Restart();
  TestClient& winner = NewRankedPlayer();
  TestClient& loser = NewRankedPlayer();
  const Account before = AccountOf(winner);
  PlayRankedMatch(winner, loser);
  EXPECT_TRUE(winner.Last<dtos::inventory::PlayReward>().wastooshort());
  Account after = AccountOf(winner);
  after.clear_lastrankedmatch();
  EXPECT_EQ(after.DebugString(), before.DebugString());
  EXPECT_EQ(AccountOf(loser).rating(), 70);

  // Nobody else meets the loser for a while.
  EnterQueue(loser);
  FindMatch({&winner, &NewRankedPlayer()});
  EXPECT_FALSE(loser.Has(msgtypes::PvPMatchData));
}

TEST_F(RankedTest, BeatenOpponentsWhoStayConnectedKeepNobodyFromSearching) {
  TestClient& winner = NewRankedPlayer();
  for (size_t i = 0; i < Server.Settings.MaxMatchesPerPlayer; ++i) {
    std::vector<Duelist> duel = StartMatch({&winner, &NewRankedPlayer()});
    Command(duel[0], DeployKnight());
    winner.Ask(msgtypes::ValidateGame, PlayOut(duel[0]));
  }
  EnterQueue(winner);
  EXPECT_TRUE(winner.Last<dtos::matchmake::PvPMatchmakeResult>().wait());
}

TEST_F(RankedTest, AMatchThatBothLeaveAtOncePaysNothing) {
  Server.Settings.ShortestPaidMatch = 2s;
  Server.Restart();
  TestClient& winner = NewRankedPlayer();
  TestClient& loser = NewRankedPlayer();
  std::vector<Duelist> duel = StartMatch({&winner, &loser});
  Command(duel[0], DeployKnight());
  Server.RunFor(1s);
  for (Duelist& each : duel) each.Relay.Send(msgtypes::MultiplayerMatchEnd, dtos::multiplayer::MatchEnd());
  Server.RunFor(10s);
  EXPECT_GT(AccountOf(winner).lastrankedmatch().result().frame(), 32);  // two seconds
  EXPECT_EQ(AccountOf(winner).rating(), 100);
  EXPECT_EQ(AccountOf(loser).rating(), 70);
}

TEST_F(RankedTest, AWinAgainstABotThatHardlyPlayedSaysWhyItPaysNothing) {
  TestClient& client = NewRankedPlayer(600);  // whose bots are quick
  Duelist player = StartMatch({&client})[0];
  Command(player, DeployKnight());
  client.Ask(msgtypes::ValidateGame, PlayOut(player));
  EXPECT_EQ(ProtoUtils::ToJson(client.Last<dtos::inventory::PlayReward>()), R"({"replay":true,"hadIdleBot":true})");
  EXPECT_EQ(AccountOf(client).rating(), 600);
}

TEST_F(RankedTest, LeavingAvoidsNoDefeat) {
  TestClient& client = NewRankedPlayer(20);
  Duelist player = StartMatch({&client})[0];
  player.Relay.Send(msgtypes::MultiplayerInput, MakeInput(0, 1, DeployKnight()));  // the bot's
  Server.RunFor(1s);
  player.Relay.Disconnect();
  Server.RunFor(120s);
  EXPECT_EQ(Server.Relay().MatchCount(), 1);  // the player may still come back
  client.Await(msgtypes::LeaguePlayerData);
  EXPECT_EQ(client.Last<dtos::league::Player>().elo(), 0);
  EXPECT_EQ(Server.Game().Matches().Count() + Server.Relay().MatchCount(), 0);
}

TEST_F(RankedTest, ANewMatchEndsThePlayersOlderOne) {
  TestClient& client = NewRankedPlayer(100);
  Duelist abandoned = StartMatch({&client})[0];
  abandoned.Relay.Send(msgtypes::MultiplayerInput, MakeInput(0, 1, DeployKnight()));
  Duelist player = StartMatch({&client})[0];
  EXPECT_FALSE(abandoned.Relay.IsConnected());
  EXPECT_EQ(Server.Relay().MatchCount(), 1);

  // The older match is rated last, and mustn't replace the newer one's result.
  Command(player, core::ForfeitCommand());
  const auto record = PlayOut(player);
  client.Ask(msgtypes::ValidateGame, record);
  EXPECT_EQ(AccountOf(client).rating(), 70);
  Server.RunFor(10s);
  EXPECT_EQ(AccountOf(client).rating(), 40);
  EXPECT_EQ(client.Ask(msgtypes::ValidateGame, record).front(), msgtypes::GameValidated);
}

TEST_F(RankedTest, APlayerComesBackInMidMatch) {
  std::vector<Duelist> duel = StartMatch({&NewRankedPlayer(), &NewRankedPlayer()});
  Command(duel[0], DeployKnight());
  Server.RunFor(1s);
  duel[0].RelayWire->Cut();
  duel[1].Relay.Await(msgtypes::MultiplayerStatusChange);
  EXPECT_EQ(ProtoUtils::ToJson(duel[1].Relay.Last<MultiplayerStatusChange>()), "{}");
  Command(duel[1], DeployKnight());

  // The opponent finishes meanwhile.
  Server.RunFor(10s);
  Rejoin(duel[0]);
  duel[1].Relay.Await(msgtypes::MultiplayerStatusChange);
  EXPECT_TRUE(duel[1].Relay.Last<MultiplayerStatusChange>().online());
  Server.LastWire()->Stall(Wire::CLIENT);  // a break that the relay doesn't notice
  duel[1].Main.Ask(msgtypes::ValidateGame, PlayOut(duel[1]));
  duel[1].Relay.Disconnect();
  Server.RunFor(100s);
  Rejoin(duel[0]);
  duel[0].Main.Ask(msgtypes::ValidateGame, PlayOut(duel[0]));
  for (const Duelist& each : duel) {
    const auto verdict = each.Main.Last<dtos::validation::GameValidated>();
    EXPECT_TRUE(verdict.isdraw() && verdict.clientandserverresultsequal());
    EXPECT_EQ(each.Main.Last<PlayerEloChanged>().elo(), 100);
  }
}

TEST_F(RankedTest, ARestartAtAnyMomentLosesNoMatch) {
  for (size_t lastStep = 0; lastStep < 5; ++lastStep) {
    SCOPED_TRACE(lastStep);
    std::vector<Duelist> duel = StartMatch({&NewRankedPlayer(), &NewRankedPlayer()});
    std::vector<dtos::validation::ValidateGame> records;
    const std::function<void()> steps[] = {
        [&] {
          Command(duel[0], DeployKnight());
          Server.RunFor(1s);
        },
        [&] {
          for (Duelist& each : duel) records.push_back(PlayOut(each));
        },
        [&] {  // the referee never finishes this one
          Server.HoldsWork = lastStep == 2;
          duel[0].Main.Send(msgtypes::ValidateGame, records[0]);
          Server.RunFor(1s);
        },
        [&] { duel[0].Main.Ask(msgtypes::ValidateGame, records[0]); },
        [&] { duel[1].Main.Ask(msgtypes::ValidateGame, records[1]); },
    };
    for (size_t step = 0; step < std::size(steps); ++step) {
      steps[step]();
      if (step != lastStep) continue;
      Server.Restart();
      Server.HoldsWork = false;
      for (Duelist& each : duel) {
        Reconnect(each.Main);
        Rejoin(each);
      }
    }
    EXPECT_EQ(AccountOf(duel[0].Main).rating(), 130);
    EXPECT_EQ(AccountOf(duel[1].Main).rating(), 70);
    for (const Duelist& each : duel) {
      EXPECT_TRUE(each.Main.Last<dtos::validation::GameValidated>().clientandserverresultsequal());
    }
  }
  Server.RunFor(140s);
  EXPECT_EQ(Server.Game().Matches().Count() + Server.Relay().MatchCount(), 0);
  EXPECT_TRUE(std::filesystem::is_empty(Server.Settings.MatchFolder));
}

TEST_F(RankedTest, AMatchEndsUnratedIfTheServerRestartsWithOtherGameData) {
  std::vector<Duelist> duel = StartMatch({&NewRankedPlayer(), &NewRankedPlayer()});
  Command(duel[0], DeployKnight());
  Server.RunFor(1s);
  Server.Stop();
  StoredMatch older;  // what is appended to a message replaces its fields
  older.set_dataversion("older");
  for (const std::filesystem::path& file : ListFiles(Server.Settings.MatchFolder)) {
    WriteFile(file, ReadFile(file) + older.SerializeAsString());
  }
  Server.Restart();
  EXPECT_EQ(Server.Game().Matches().Count() + Server.Relay().MatchCount(), 0);
  Server.RunFor(140s);
  EXPECT_EQ(AccountOf(duel[0].Main).rating(), 100);
}

TEST_F(RankedTest, AfterAStandstillOfTheServerAMatchGoesOnWhereItStopped) {
  Duelist player = StartMatch({&NewRankedPlayer()})[0];
  Server.RunFor(1s);
  const size_t before = player.Relay.Frames.size();
  Server.Step(60s);
  Server.RunFor(1s);
  EXPECT_NEAR(static_cast<double>(player.Relay.Frames.size()), 2.0 * static_cast<double>(before), 2);
}

TEST_F(RankedTest, JudgesAMatchToWhichNobodyComesBackAfterARestart) {
  std::vector<Duelist> duel = StartMatch({&NewRankedPlayer(), &NewRankedPlayer()});
  Command(duel[0], DeployKnight());
  Server.RunFor(1s);
  Server.Restart();
  Server.RunFor(140s);
  EXPECT_EQ(AccountOf(duel[0].Main).rating(), 130);
  EXPECT_EQ(AccountOf(duel[1].Main).rating(), 70);
}

TEST_F(RankedTest, AMatchWaitsForRoomOnTheDisk) {
  std::vector<Duelist> duel = StartMatch({&NewRankedPlayer(), &NewRankedPlayer()});
  Command(duel[0], DeployKnight());
  Server.RunFor(1s);
  Server.Disk().ExecuteScript("PRAGMA query_only = 1");
  for (Duelist& each : duel) each.Relay.Disconnect();
  Server.RunFor(140s);
  EXPECT_EQ(AccountOf(duel[0].Main).rating(), 100);
  Server.Disk().ExecuteScript("PRAGMA query_only = 0");
  Server.RunFor(10s);
  EXPECT_EQ(AccountOf(duel[0].Main).rating(), 130);
  EXPECT_EQ(AccountOf(duel[1].Main).rating(), 70);
  EXPECT_EQ(Server.Game().Matches().Count(), 0);
}

TEST(RankedOverBadLinksTest, BothPlayersAndTheServerAgree) {
  for (uint64_t seed = 1; seed <= 4; ++seed) {
    SCOPED_TRACE(seed);
    Scenario scenario(seed);
    std::vector<Duelist> duel = scenario.StartMatch({&scenario.NewRankedPlayer(), &scenario.NewRankedPlayer()});
    scenario.Server.Network().Faults = {
        .MaxDelay = 400ms, .SplitsWrites = true, .StallChance = 0.02, .CutChance = 0.01};
    for (int32_t frame = 0; !duel[0].Relay.Frames.contains(170) || !duel[1].Relay.Frames.contains(170); ++frame) {
      ASSERT_LT(frame, 1000);
      for (Duelist& each : duel) {
        if (!each.Relay.IsConnected()) scenario.Rejoin(each);
        Scenario::Command(each, DeployKnight(), frame);
      }
      scenario.Server.RunFor(125ms);
    }
    scenario.Server.Network().Faults = {};
    for (Duelist& each : duel) {
      each.Main.Ask(msgtypes::ValidateGame, scenario.PlayOut(each));
      EXPECT_TRUE(each.Main.Last<dtos::validation::GameValidated>().clientandserverresultsequal());
    }
  }
}

TEST(RatingTest, AnUnlikelyWinGainsMore) {
  EXPECT_EQ(GetRatingStake(100, 500, 60), 55);
  EXPECT_EQ(GetRatingStake(500, 100, 60), 5);
  EXPECT_EQ(GetRatingStake(5000, 0, 60), 1);
}

TEST_F(RankedTest, LeaguesRankTheirMembersAndRewardThemOnce) {
  TestClient& first = NewRankedPlayer();
  TestClient& second = NewRankedPlayer();
  const std::string id = JoinLeague(second);
  EXPECT_EQ(JoinLeague(second), id);
  EXPECT_NE(JoinLeague(NewRankedPlayer(600)), id);  // another arena
  EXPECT_EQ(JoinLeague(first), id);
  EXPECT_NE(JoinLeague(NewRankedPlayer()), id);  // full
  PlayRankedMatch(first, second);
  Server.RunFor(1s);  // until the match is closed, and all have been told their standing
  const auto claim = FromYaml<dtos::league::ClaimLeagueReward>("leagueID: " + id);
  ExpectUnchanged(first, msgtypes::LeagueClaimReward, claim, {msgtypes::LeaguePlayerData});  // the league still runs

  // What happens after the end doesn't change the table.
  EndSeason(second, id);
  Reconnect(first);
  EXPECT_EQ(first.Last<dtos::league::Player>().league(), "");
  PlayRankedMatch(second, first);
  Reconnect(first);
  EXPECT_NE(first.Last<dtos::league::Player>().league(), "");
  EXPECT_THAT(first.Last<dtos::league::Player>().claimableleagues(), ElementsAre(id));
  EXPECT_EQ(ProtoUtils::ToJson(GetTable(first, id).members(0)),
            R"({"playerID":")" + first.PlayerId + R"(","nic":"red lion","elo":130,"rank":1})");

  // The prize doesn't get better in a higher arena.
  Edit(first, [](Account& account) { account.set_arena(2); });
  int32_t soft = first.Last<dtos::inventory::WalletBalance>().soft_currency() + 1000;
  std::map<std::string, int32_t> copies;
  first.OnMessage = [&](const NetworkMessage& message) {
    if (message.msgType != msgtypes::GachaReward) return;
    const auto reward = message.As<dtos::inventory::GachaReward>();
    soft += reward.softcurrency();
    for (const dtos::inventory::UnitReward& unit : reward.units()) copies[unit.unitid()] += unit.count();
  };
  EXPECT_THAT(first.Ask(msgtypes::LeagueClaimReward, claim),
              ElementsAre(msgtypes::WalletBalance, msgtypes::Units, msgtypes::LeagueRewardClaimValidated,
                          msgtypes::GachaReward, msgtypes::GachaReward, msgtypes::LeaguePlayerData));
  EXPECT_THAT(first.Last<dtos::league::LeagueRewardClaimValidated>().rewardkeytypeids(), ElementsAre("Beta", "Beta"));
  EXPECT_EQ(first.Last<dtos::inventory::WalletBalance>().soft_currency(), soft);
  // Each key has 2 rare and 38 common copies and a catalyst, none from the higher arena.
  EXPECT_EQ(copies["knight"], 4);
  EXPECT_EQ(copies["queen"] + copies["totem"] + copies["mortar"], 76);
  EXPECT_EQ(copies["spark"], 2);

  const auto next = first.Last<dtos::league::Player>();
  EXPECT_THAT(next.claimableleagues(), IsEmpty());
  EXPECT_EQ(GetTable(first, next.league()).counter(), 2);
  ExpectUnchanged(first, msgtypes::LeagueClaimReward, claim, {msgtypes::LeaguePlayerData});
  second.Ask(msgtypes::LeagueClaimReward, claim);
  EXPECT_EQ(second.Last<dtos::league::LeagueRewardClaimValidated>().sc(), 0);
}

TEST_F(RankedTest, APrizeNeedsAMatchThatBeganInTheSeason) {
  TestClient& idle = NewRankedPlayer(400);
  TestClient& player = NewRankedPlayer(100);
  const std::string id = JoinLeague(idle);
  EXPECT_EQ(GetTable(idle, id).members(0).rank(), 1);
  EXPECT_EQ(JoinLeague(player), id);

  EndSeason(player, id, 12s);
  std::vector<Duelist> match = StartMatch({&player});
  Server.RunFor(5s);
  Command(match[0], core::ForfeitCommand());
  player.Ask(msgtypes::ValidateGame, PlayOut(match[0]));

  const auto claim = FromYaml<dtos::league::ClaimLeagueReward>("leagueID: " + id);
  const std::string before = AccountOf(idle).DebugString();
  Reconnect(idle);
  idle.Ask(msgtypes::LeagueClaimReward, claim);
  EXPECT_EQ(AccountOf(idle).DebugString(), before);
  EXPECT_EQ(idle.Last<dtos::league::LeagueRewardClaimValidated>().playerrank(), 0);
  player.Ask(msgtypes::LeagueClaimReward, claim);
  EXPECT_EQ(player.Last<dtos::league::LeagueRewardClaimValidated>().playerrank(), 1);
  EXPECT_EQ(player.Last<dtos::league::LeagueRewardClaimValidated>().hc(), 7);
}

TEST_F(RankedTest, WhoJoinedUnderAnEarlierBuildKeepsTheRank) {
  TestClient& client = NewRankedPlayer();
  const std::string id = JoinLeague(client);
  Server.Game().Db().ExecuteScript("ALTER TABLE league_members DROP COLUMN played");
  Server.Restart();
  Reconnect(client);
  EndSeason(client, id);
  Reconnect(client);
  EXPECT_EQ(GetTable(client, id).members(0).rank(), 1);
}

TEST_F(RankedTest, NobodyJoinsALeagueBeforeRankedPlayIsUnlocked) {
  TestClient& beginner = NewPlayer();
  ExpectUnchanged(beginner, msgtypes::LeagueAssign, dtos::league::AssignLeague(), {msgtypes::LeaguePlayerData});
  EXPECT_EQ(beginner.Last<dtos::league::Player>().league(), "");
}

}  // namespace
}  // namespace game::server
