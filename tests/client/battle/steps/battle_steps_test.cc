/*
 * Plays battles through the flow's steps with clients and a server in one process. A Fighter logs
 * in, starts a small flow and keeps the events that it fires; a test puts the siege or the players
 * into the flow's data channel, sends Fight, and lets simulated time pass through the OnlineGame.
 * The end of a match arrives as an event whose data holds the record and the result, which the
 * server can then check. RankedFighter adds the way through matchmaking and the relay. What the
 * tests compare is mostly the hash of the model's state and what remains after a match.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "client/battle/bots/bot_player_controller.h"
#include "client/battle/steps/battle_data_keys.h"
#include "client/battle/steps/game_flow_behaviour.h"
#include "client/battle/steps/show_zoziz_tip_flow_behaviour.h"
#include "client/battle/steps/tip_data.h"
#include "client/battle/steps/zoziz_flow_behaviour.h"
#include "client/player/data/player_data_service.h"
#include "engine/autoplay/scripted_player.h"
#include "protocol/relayed_match.h"
#include "schemas/protocol/match_relay.pb.h"
#include "schemas/protocol/matchmaking.pb.h"
#include "tests/client/battle/test_match.h"
#include "tests/client/online_client.h"

namespace game {
namespace {

using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;

// Battle lists no Leave of its own: the tests send it from there and rely on the entry under Start
// to bring them back to Menu. Choose fires Selected when it has found the siege, which leads on to
// Battle, and Pinned forces start_2 whatever was set before.
constexpr const char* BATTLE_FLOW = R"(
test:
  Start: {on: {Main-Start: Menu, Leave: Menu}}
  Menu: {on: {Fight: Battle, Continue: Choose, Pin: Pinned}}
  Choose: {do: [SelectCurrentZozizFlowBehavior], on: {Selected: Battle}}
  Pinned: {do: [{OverrideZozizFlowBehavior: {zozizDataID: start_2}}, ZozizFlowBehaviour]}
  Battle:
    do: [ZozizFlowBehaviour, GameFlowBehaviour, ShowZozizTipFlowBehaviour]
    on: {GiveUp: Battle/Forfeit}
)";

/// A player who is logged in, has won the sieges up to the first against a bot, and waits in a menu.
class Fighter : public Object {
 public:
  // Logs in twice. The first login yields the player ID by which the account is edited on the
  // server; the client then quits and starts anew, so that the second login begins with the edited
  // progress.
  explicit Fighter(OnlineGame& game) : Client(game.AddClient({.Drawing = Draws::Never})), game_(game) {
    EXPECT_TRUE(Client.LogIn());
    game.Server.Game().EditAccount(Client.Get<PlayerDataService>().PlayerID(), [](server::Account& account) {
      // With two sieges won, the next one has index 2. In campaign 1 that is embers_3, the siege
      // that the tests fight by default.
      for (const int32_t campaign : {0, 1}) {
        server::DifficultyProgress* progress = account.add_progress();
        progress->set_campaign(campaign);
        progress->set_siegeswon(2);
        progress->set_nextsiege(2);
      }
    });
    Client.Quit();
    Client.Start();
    ShowNoGraphics();
    EXPECT_TRUE(Client.LogIn());
    app_ = &*Client.Use();
    layer_ = &Client.Use().StartFlow(BATTLE_FLOW);
    // LastData keeps the latest data for each name, whereas Outcome is set by whichever event
    // starts with Game-Ended, be it a defeat or a draw.
    layer_->GetEventChannel()->EventFired.Subscribe(this, [this](const std::string& name, const EventData& data) {
      Events.push_back(name);
      LastData[name] = data;
      if (name.starts_with("Game-Ended")) Outcome = data;
    });
    ServerConnection().Subscribe(msgtypes::GameValidated, this,
                                 [this](const dtos::validation::GameValidated& verdict) { verdict_ = verdict; });
  }

  ~Fighter() override { Client.Quit(); }  // while the subscribers of its match exist

  DataChannel& Data() const { return *layer_->GetDataChannel(); }
  // Null while no match is running, which the tests use to see whether one has begun or ended.
  Ref<GameFacade> Game() const { return Data().Get(GAME); }
  // Several clients may live in this process, so this client's app is made the current one for as
  // long as the event is handled.
  void Send(const std::string& event) {
    const App::Scope scope(*app_);
    layer_->GetEventChannel()->SendEvent(event);
  }

  /// Lets a bot give the local player's commands, and notes the state in which the match is decided.
  void PlayLikeABot() {
    HumanPlayerController& human = Game()->HumanPlayer();
    // The bot gets the human's own player data and faction, so it can give only commands that this
    // player could. A match must be running, and the call is needed again for each new match.
    hands_ = std::make_unique<BotPlayerController>(human.PlayerData(), Fixed::Half, true);
    hands_->StartGame(human.FactionIdentifier(), human.DeployArea(), Game()->Entities(), Game()->Controller());
    // The bot's commands enter through the human's RecordCommand, so they take the same path into
    // the match as a player's.
    hands_->CommandRecorded.Add<&LocalPlayerController::RecordCommand>(&human);
    FinalHash = 0;
    Game()->Controller().FrameSimulationFinished.Add<&Fighter::OnObserved>(this);
  }

  /// Sends the record of the last match to the server, and returns whether that came to the same result.
  bool IsConfirmed() {
    dtos::validation::ValidateGame request;
    request.set_player(Client.Get<PlayerDataService>().PlayerID());
    *request.mutable_match() = *Outcome->Get(GameFlowBehaviour::RECORD_EVENT_DATA);
    *request.mutable_clientresult() = *Outcome->Get(GameFlowBehaviour::RESULT_EVENT_DATA);
    // Forgets the verdict on an earlier match, which would otherwise end the wait below at once.
    verdict_.reset();
    // ServerConnection() belongs to the current client, so this one must be made current first.
    Client.Use();
    ServerConnection().SendMsg(msgtypes::ValidateGame, request);
    // If no answer comes, RunUntil returns false and the empty verdict is not read.
    return game_.RunUntil([this] { return verdict_.has_value(); }) && verdict_->clientandserverresultsequal();
  }

  OnlineClient& Client;
  std::vector<std::string> Events;
  std::map<std::string, EventData> LastData;
  EventData Outcome;
  uint64_t FinalHash = 0;

 private:
  void OnObserved(GameModel& model, const ObjectStateBuffer&) {
    // Takes the hash while there is a result but the match is not yet finished. If this holds for
    // several frames, the last of them stays.
    if (model.GameResult() && !model.GameFinished()) FinalHash = model.StateHash();
  }

  OnlineGame& game_;
  App* app_;
  Ref<FlowLayer> layer_;
  std::unique_ptr<BotPlayerController> hands_;
  std::optional<dtos::validation::GameValidated> verdict_;
};

// Linux lists each thread of the process as a folder under /proc/self/task, with the thread's name
// in comm. The kernel keeps at most 15 characters of a name, and GameModelThread has exactly 15,
// so a longer name would not be found by this comparison.
int CountModelThreads() {
  int count = 0;
  for (const auto& task : std::filesystem::directory_iterator("/proc/self/task")) {
    std::string name;
    std::ifstream(task.path() / "comm") >> name;
    count += name == "GameModelThread";
  }
  return count;
}

/// The system may list a thread for a moment after it was joined.
bool AreModelThreadsGone() {
  // Waits up to 1000 times 10 ms, about 10 seconds of real time.
  for (int i = 0; i < 1000 && CountModelThreads() > 0; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
  return CountModelThreads() == 0;
}

class BattleStepsThreads : public testing::Test {
 protected:
  // The siege must be in the data channel before the event, because the battle's steps read it as
  // they start.
  void Fight(const std::string& battle = "embers_3") {
    player.Data().Set(ZOZIZ_DATA_ID, battle);
    player.Send("Fight");
  }
  int32_t Frame() const { return player.Game()->Controller().CurrentFrame(); }

  // Declared before the player, so it is destroyed after it: the player's client belongs to this
  // game.
  OnlineGame game;
  Fighter player{game};
};

TEST_F(BattleStepsThreads, AMatchAgainstABotIsTheSameAtEveryFrameRateAndConfirmedByTheServer) {
  std::vector<uint64_t> hashes;
  // The last round runs at 60 frames per second with stalls: each 200th step lasts 1.5 s instead
  // of 1/60 s, so the match has to catch up on many frames at once.
  for (const auto& [framesPerSecond, stalls] : {std::pair(20, false), {60, false}, {144, false}, {60, true}}) {
    SCOPED_TRACE(framesPerSecond);
    // Puts the account back to the same next siege before each round, so that an earlier round
    // does not change the conditions of a later one.
    game.Server.Game().EditAccount(player.Client.Get<PlayerDataService>().PlayerID(), [](server::Account& account) {
      for (auto& progress : *account.mutable_progress()) progress.set_nextsiege(2);
    });
    // The loop below runs until there is an outcome, so that of the round before must go. The
    // match ID is fixed too, or the rounds would not be the same match.
    player.Outcome = nullptr;
    player.Data().Set(MATCH_ID, 7);
    Fight();
    ASSERT_EQ(player.Game()->PlayerControllers().size(), 2U);
    player.PlayLikeABot();
    // Gives up after about 400 seconds of game time without stalls, which is 8000 steps at 20
    // frames per second.
    for (int i = 1; !player.Outcome && i < 400 * framesPerSecond; ++i) {
      game.Step(stalls && i % 200 == 0 ? 1.5 : 1.0 / framesPerSecond);
    }
    ASSERT_TRUE(player.Outcome);
    EXPECT_TRUE(player.IsConfirmed());
    hashes.push_back(player.FinalHash);

    dtos::validation::MatchRecord record = *player.Outcome->Get(GameFlowBehaviour::RECORD_EVENT_DATA);
    EXPECT_GT(record.input().inputframes_size(), 20);
    record.clear_version();
    // Builds the match once more from its record and plays it from the recorded input alone.
    // Ending in the same state proves that the record holds everything that influenced the match.
    const std::unique_ptr<GameModel> replay = game.Server.Data().Build(record);
    replay->SimulateToEnd(record.input());
    EXPECT_EQ(replay->StateHash(), player.FinalHash);
    player.Send("Leave");
  }
  // The frame rate and the stalls must not influence the simulation, so all four hashes are the
  // same.
  EXPECT_THAT(hashes, Each(hashes[0]));
}

TEST_F(BattleStepsThreads, PausesForEachReasonUntilItEnds) {
  Fight();
  game.RunFor(1);
  App& app = *player.Client.Use();
  const Ref<GameFlowBehaviour> flow = player.Data().Get(GAME_FLOW);
  // Three independent reasons for a pause: the app is paused, it loses focus, or an object asks
  // for it. Each function takes true to begin and false to end its reason.
  const std::function<void(bool)> reasons[] = {
      [&](bool pause) { app.SetPaused(pause); },
      [&](bool pause) { app.SetFocus(!pause); },
      [&](bool pause) { pause ? flow->RequestPause(&player) : flow->ReleasePauseRequest(&player); },
  };
  for (const auto& setPause : reasons) {
    player.Events.clear();
    setPause(true);
    // One step lets the pause take effect before the frame is noted; the 10 seconds after it must
    // not add another.
    game.Step();
    const int32_t frame = Frame();
    game.RunFor(10);
    EXPECT_EQ(Frame(), frame);
    EXPECT_EQ(Time().TimeScale(), 0);
    EXPECT_THAT(player.Events, Contains("Pause"));

    setPause(false);
    game.RunFor(1);
    // The simulation runs 16 frames a second, so one second after the pause it is 16 further, give
    // or take one. More would mean that it made up for the paused time.
    EXPECT_NEAR(Frame(), frame + 16, 1);
    EXPECT_EQ(Time().TimeScale(), 1);
  }

  player.Events.clear();
  ScriptedPlayer(app).PressBack();
  EXPECT_THAT(player.Events, ElementsAre("Pause"));

  player.Send("GiveUp");
  game.RunFor(2);
  // The events were cleared before the back button was pressed, so the list shows the whole way
  // from there to the defeat.
  EXPECT_THAT(player.Events, ElementsAre("Pause", "GiveUp", "Game-Ended-Lose"));
  EXPECT_EQ(player.Outcome->Get(GameFlowBehaviour::RESULT_TYPE_EVENT_DATA), GameFlowBehaviour::GameResultType::Defeat);
  EXPECT_TRUE(player.IsConfirmed());
}

// The same command, which ends the match without a winner, is a draw against the bot of embers_3
// but a defeat in start_1.
TEST_F(BattleStepsThreads, NoWinnerIsADrawOnlyWithAnOpponent) {
  for (const auto& [battle, outcome] : {std::pair("embers_3", "Game-Ended-Draw"), {"start_1", "Game-Ended-Lose"}}) {
    core::ZozizPlayer debugUser = MakeTestPlayer("a", {"raiders"});
    debugUser.set_isdebuguser(true);
    // With players already in the data channel, the match uses this controller. Its player is
    // marked as a debug user for the debug command below.
    player.Data().Set(PLAYERS, {std::make_shared<HumanPlayerController>(debugUser)});
    Fight(battle);
    player.Game()->HumanPlayer().RecordCommand(core::DebugDrawCommand());
    game.RunFor(1);
    EXPECT_EQ(player.Events.back(), outcome);
    player.Send("Leave");
  }
}

TEST_F(BattleStepsThreads, LeavesNothingBehindWheneverThePlayerLeaves) {
  // The numbers are the steps taken before leaving, and 0 leaves in the same frame as the start.
  // 51 leaves while the app has no focus, and -1 leaves from inside the match's own update.
  for (const int frames : {0, 1, 2, 3, 50, 51, -1}) {
    SCOPED_TRACE(frames);
    Fight();
    // These references do not keep the match or its view alive, so they turn null once those are
    // destroyed. The shared pointer does own the human, so that its subscribers and its other
    // owners can be counted afterwards.
    const Ref<GameFacade> match = player.Game();
    const Ref<GameViewItem> item = match->View().GetViewItems().back();
    const std::shared_ptr<IPlayerController> human = match->PlayerControllers()[0];
    match->HumanPlayer().RecordCommand(CommandAt<core::PreviewDeployCommand>("raiders", {0, 0, -30}));
    if (frames < 0) {  // from inside the match's update, when the bot's first unit or preview appears
      match->View().OnInterpolatorsAdded<TransformInterpolator>(&player, [&](auto&) {
        if (player.Game() && Frame() > 0) player.Send("Leave");
      });
      ASSERT_TRUE(game.RunUntil([&] { return !match; }));
    } else {
      for (int i = 0; i < frames; ++i) game.Step();
      // False for 51 alone, so that one match is left while it is paused for lack of focus. The
      // focus is given back right after, for the next round.
      App::Current().SetFocus(frames != 51);
      player.Send("Leave");
      App::Current().SetFocus(true);
    }
    EXPECT_FALSE(match || item || player.Data().Has("Game") || player.Data().Has("GameFlow"));
    EXPECT_TRUE(dynamic_cast<HumanPlayerController&>(*human).CommandRecorded.IsEmpty());
    EXPECT_EQ(Time().TimeScale(), 1);
    game.Step();
    // After one more step the test's own pointer must be the last one, so nothing of the match
    // still holds the player.
    EXPECT_EQ(human.use_count(), 1);
    for (const SceneObject* root : App::Current().GetScene().Roots()) EXPECT_NE(root->Name(), "GameView");
    EXPECT_TRUE(AreModelThreadsGone());
  }

  Fight();
  game.RunFor(1);
  player.Game()->Controller().FinishFrame();
  // Makes sure that a thread is running, or its absence after quitting would prove nothing.
  EXPECT_EQ(CountModelThreads(), 1);
  player.Client.Quit();
  EXPECT_TRUE(AreModelThreadsGone());
}

// Stands in for an error in the rules of the simulation: it throws at the end of frame 10.
struct BrokenRule {
  void Apply(GameModel*, int32_t frame, const core::GameInputFrame*) {
    if (frame == 10) throw std::runtime_error("a broken rule");
  }
};

TEST_F(BattleStepsThreads, AnErrorEndsTheMatchWithAMessage) {
  BrokenRule rule;
  Fight();
  // Adds the rule through ExecuteOnModel, as the model may be in use by its thread. The rule lives
  // on the test's stack and is declared before the match starts.
  player.Game()->Controller().ExecuteOnModel(
      [&](GameModel& model) { model.FrameEnded.Add<&BrokenRule::Apply>(&rule); });
  // Two seconds are about 32 frames, well past frame 10.
  game.RunFor(2);
  EXPECT_FALSE(player.Game());
  EXPECT_EQ(std::ranges::count(player.Events, "Game-Failed"), 1);
  EXPECT_EQ(player.LastData["Game-Failed"]->Get(ZozizFlowBehaviour::FAILURE_MESSAGE), "battle_failed_message");
  EXPECT_THAT(player.Client.Use().TakeErrors(), ElementsAre(HasSubstr("a broken rule")));

  player.Send("Leave");
  Fight("nowhere");
  // The events are not cleared in between, so 2 means one failure for each of the two matches. An
  // unknown siege fails already at the start, with the same event as an error during the match.
  EXPECT_EQ(std::ranges::count(player.Events, "Game-Failed"), 2);
  EXPECT_THAT(player.Client.Use().TakeErrors(), ElementsAre(HasSubstr("Unable to load siege with id: nowhere")));
}

TEST_F(BattleStepsThreads, ChoosesTheSiegeAndShowsItsTipOnceAnHour) {
  Services::Get<PlayerDataService>().Data().SetOnGoingCampaign(std::nullopt);
  // Without an ongoing campaign there is no current siege to choose, and the step reports that
  // with an exception.
  EXPECT_THROW(player.Send("Continue"), std::logic_error);
  player.Send("Leave");
  player.Send("Pin");
  EXPECT_EQ(player.Game()->ZozizData().uid(), "start_2");
  player.Send("Leave");
  // The pinned siege must be taken out on leaving, or it would decide the next battle as well.
  EXPECT_FALSE(player.Data().Has("zozizDataID"));

  Services::Get<PlayerDataService>().SetOnGoingCampaign(1, 0);
  // The minutes add up over the rounds: the battles start at about 0, 10, 61 and 71 minutes. The
  // tip comes at 0 and again at 61, when the hour is over, but not at 71, ten minutes after the
  // second.
  for (const auto& [minutes, tips] : {std::pair(0, 1), {10, 1}, {51, 2}, {10, 2}}) {
    player.Client.Use().Frames(1, minutes * 60);
    player.Send("Continue");
    EXPECT_EQ(player.Game()->ZozizData().uid(), "embers_3");
    player.Client.Use().Frames(3);
    EXPECT_EQ(std::ranges::count(player.Events, "Tip"), tips);
    player.Send("Leave");
  }
  EXPECT_EQ(player.LastData["Tip"]->Get(TIP_TITLE), "tip_defend_title");
}

/// Finds an opponent, meets them on the relay, and enters the battle.
class RankedFighter : public Fighter {
 public:
  using Fighter::Fighter;

  // Subscribes to everything before it asks for a match, so that no answer can come too early.
  // From then on the messages drive it: OnFound connects, LogIn registers, and OnPlayers starts
  // the battle.
  void EnterQueue() {
    Client.Use();
    relay_ = &Services::Get<NetworkManagerService>().MultiplayerConnection();
    ServerConnection().Subscribe<&RankedFighter::OnFound>(msgtypes::PvPMatchData, this);
    relay_->ConnectionOpened.Subscribe<&RankedFighter::LogIn>(this);
    relay_->Subscribe(msgtypes::MultiplayerLoggedIn, this, [this](IncomingMessage) {
      relay_->AuthDone = true;
      // In the first login there is no match yet, and OnPlayers reports readiness later. After a
      // broken link the match is already running, so it is reported here.
      if (Game()) relay_->SendMsg(msgtypes::MultiplayerClientReady, dtos::multiplayer::ClientReady());
    });
    relay_->Subscribe<&RankedFighter::OnPlayers>(msgtypes::MultiplayerPlayersConnected, this);
    ServerConnection().SendMsg(msgtypes::PvPMatchmake, dtos::matchmake::PvPMatchmake());
  }

 private:
  void OnFound(const dtos::matchmake::PvPMatchData& found) {
    // Kept because LogIn and OnPlayers need it later, when the connection is open.
    found_ = found;
    relay_->Connect(found.serverhost(), static_cast<uint16_t>(found.serverport()));
  }

  void LogIn() {
    const PlayerDataService& service = Services::Get<PlayerDataService>();
    core::MultiplayerRegister registration;
    registration.mutable_player()->set_playerid(service.PlayerID());
    *registration.mutable_player()->mutable_army() = service.MakePlayableArmy(*service.ActiveArmy());
    dtos::multiplayer::Login login;
    login.set_matchid(found_.matchid());
    login.set_sessionid(found_.sessionid());
    login.set_playerid(service.PlayerID());
    // The army travels as bytes inside the login. OnPlayers gets such bytes for each player and
    // parses them with the same message type.
    login.set_registerdata(registration.SerializeAsString());
    relay_->SendMsg(msgtypes::MultiplayerLogin, login);
  }

  void OnPlayers(const dtos::multiplayer::PlayersConnected& connected) {
    // The message may come again once the match runs; a second battle must not be started.
    if (Game()) return;
    PlayerControllerList players;
    for (const std::string& bytes : connected.registerdata()) {
      core::MultiplayerRegister registration;
      ProtoUtils::Parse(bytes, &registration);
      // Each player is first added as a remote one, and the entry with this client's own ID is
      // then replaced by the human. So the list keeps the order of the relay's message, whichever
      // player is the local one.
      players.push_back(std::make_shared<RemotePlayerController>(registration.player()));
      if (registration.player().playerid() != Services::Get<PlayerDataService>().PlayerID()) continue;
      players.back() = std::make_shared<HumanPlayerController>(registration.player());
    }
    // The seed is derived from the match ID that the server gave, so both clients can arrive at
    // the same one without exchanging it.
    Data().Merge({{PLAYERS, players},
                  {MATCH_ID, GetMatchSeed(found_.matchid())},
                  {ZOZIZ_DATA_ID, found_.arenaid()},
                  {PVP_CONNECTION, relay_}});
    // The order matters: Fight creates the match, PlayLikeABot needs it, and the relay may be told
    // that this client is ready only when both are done.
    Send("Fight");
    PlayLikeABot();
    relay_->SendMsg(msgtypes::MultiplayerClientReady, dtos::multiplayer::ClientReady());
  }

  Ref<PvpConnection> relay_;
  dtos::matchmake::PvPMatchData found_;
};

TEST(RankedBattleThreads, TwoClientsPlayTheSameMatchThroughABrokenLinkAndTheBackground) {
  OnlineGame game;
  RankedFighter first(game), second(game);
  first.EnterQueue();
  second.EnterQueue();
  game.RunFor(10);
  ASSERT_TRUE(first.Game() && second.Game());

  // Disturbs both sides at once: the first client loses its links and the second goes to the
  // background. Both must be back in step 10 seconds after the second returns, at most 4 frames,
  // or a quarter of a second, apart.
  first.Client.CutLinks();
  second.Client.Use()->SetPaused(true);
  game.RunFor(2);
  EXPECT_TRUE(first.Game()->GameSimulationData().ConnectionIssue);
  game.RunFor(3);
  second.Client.Use()->SetPaused(false);
  game.RunFor(10);
  EXPECT_NEAR(first.Game()->Controller().CurrentFrame(), second.Game()->Controller().CurrentFrame(), 4);

  ASSERT_TRUE(game.RunUntil([&] { return first.Outcome && second.Outcome; }, 400));
  EXPECT_EQ(first.FinalHash, second.FinalHash);
  // The log line shows that the second client did catch up by simulating ahead, so the test has
  // covered that path.
  EXPECT_THAT(second.Client.LogLines, Contains(HasSubstr("Forwarding simulation")));
  EXPECT_TRUE(first.IsConfirmed());
  EXPECT_TRUE(second.IsConfirmed());
  EXPECT_TRUE(game.RunUntil([&] { return game.Server.Relay().MatchCount() == 0; }, 2));  // both told it of the end
}

}  // namespace
}  // namespace game
