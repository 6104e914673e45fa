/*
 * Checks when simulated frames run: by the clock in a local match, and by the arrival of frames in
 * a relayed one. InputCache covers the rule beneath both, that a frame is ready only once
 * everything before it is there. The Pacing fixture supplies a client without drawing and collects
 * its analytics events. RelayPacing adds a ScriptedRelay as the match's connection: the test
 * publishes frames through it, lets time pass with Play or Tick, and reads from Received what the
 * client has sent.
 */
#include <gmock/gmock.h>

#include "client/battle/runner/match_recorder.h"
#include "client/connection/network_connection.h"
#include "client/platform/analytics_service.h"
#include "schemas/protocol/analytics.pb.h"
#include "schemas/protocol/match_relay.pb.h"
#include "simulation/match/game_input.h"
#include "tests/client/battle/test_match.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;

// Sixteen frames make a second. A match stands at frame -1 before its first frame, so one second
// of play brings it to frame 15.
constexpr double SIMULATED_FRAME = 1.0 / 16;

TEST(InputCache, IsReadyOnlyUpToItsFirstGap) {
  LocalInputCache cache(2);
  core::PlayerInputFrame input;
  AddCommand(&input, core::ForfeitCommand());
  cache.StoreEmpty(0);
  cache.StoreEmpty(2);
  // Storing a player's input doesn't make its frame ready. Frame 1 stays a gap until StoreEmpty
  // closes it, which keeps the input already there and makes frame 2 ready as well, since that was
  // stored earlier.
  cache.Store(1, input);
  EXPECT_EQ(cache.LatestReadyFrame(), 0);
  EXPECT_THROW(cache.Get(1), std::logic_error);
  cache.StoreEmpty(1);
  EXPECT_EQ(cache.LatestReadyFrame(), 2);
  EXPECT_TRUE(HasInput(cache.Get(1)));

  cache.Release(1);
  // A released frame can't be stored again, so a late repeat doesn't bring it back, while frame 2
  // is untouched.
  cache.StoreEmpty(1);
  EXPECT_FALSE(cache.HasInput(1));
  EXPECT_TRUE(cache.HasInput(2));
}

class Pacing : public testing::Test {
 protected:
  Pacing() { ShowNoGraphics(); }

  // Declared before the app, so that it still exists while the app is destroyed and may yet hand
  // over events.
  std::vector<dtos::analytics::Event> events;
  ClientApp app{{}, {.Drawing = Draws::Never, .Register = [this](const Registries& all) {
                       all.Factories.Add<AnalyticsService>([this] {
                         return MakeOwned<AnalyticsService>([this](const dtos::analytics::Events& batch) {
                           events.insert(events.end(), batch.events().begin(), batch.events().end());
                           return true;
                         });
                       });
                     }}};
};

TEST_F(Pacing, RunsALocalCommandAfterTheDelayOfAtLeastOneFrame) {
  // A configured delay of 0 is raised to 1. The command is given at frame 15, so it is recorded in
  // frame 18 for a delay of 3 and in frame 16 for a delay of 0.
  for (const auto& [configured, delay] : {std::pair(3, 3), {0, 1}}) {
    const int32_t value = configured;
    const TestMatch match(app, {.EditData = [=](GameData& data) { data.game.set_inputframedelay(value); }});
    match.Play(1);
    EXPECT_EQ(match.Game().Controller().CurrentFrame(), 15);
    match.Give(core::ForfeitCommand());
    match.Play(1);
    ASSERT_TRUE(match.Game().Controller().GameFinished());
    EXPECT_EQ(match.Game().Controller().CurrentFrame(), 31);  // it runs on after the end
    EXPECT_THAT(match.Game().Recorder().StopRecording("").input().inputframes(), ElementsAre(testing::Key(15 + delay)));
  }
}

TEST_F(Pacing, CatchesUpOneLocalFrameAtATimeButNotDuringAPause) {
  const TestMatch match(app);
  GameFacade& game = match.Game();
  app.Frames(1, 1);
  // The first app frame lasts a whole second, worth 16 simulated frames, but each app frame runs
  // just one. Three app frames therefore lead from -1 to 2.
  app.Frames(2, 1.0 / 64);
  EXPECT_EQ(game.GameSimulationData().CurrentFrame, 2);

  app.Frames(1, SIMULATED_FRAME / 2);
  game.SetPaused(true);
  const Fixed progress = game.CurrentFrameProgress();
  match.Play(5);
  EXPECT_EQ(game.Controller().CurrentFrame(), 3);
  EXPECT_EQ(game.CurrentFrameProgress(), progress);

  game.SetPaused(false);
  // The unpaused time now adds up to 2 1/32 seconds, or 32.5 frames, and the match stands at frame
  // 32. Counting the five paused seconds would have added 80 more.
  match.Play(1 - SIMULATED_FRAME / 2);
  EXPECT_EQ(game.Controller().CurrentFrame(), 32);
  EXPECT_EQ(game.CurrentFrameProgress(), Fixed(1) / 4);

  app.Frames(1, 3600);  // the device has slept
  // An hour is worth 57600 frames. Exactly 16 frames in the second after this show that nothing of
  // it is left to make up by then.
  match.Play(2);
  const int32_t frame = game.Controller().CurrentFrame();
  match.Play(1);
  EXPECT_EQ(game.Controller().CurrentFrame(), frame + 16);
}

/// The test is the relay.
class ScriptedRelay final : public NetworkConnection {
 public:
  ScriptedRelay() : NetworkConnection("Relay", true, nullptr) {}

  void SendFrames(int32_t count) {
    for (int32_t i = 0; i < count; ++i) SendFrame({});
  }
  void SendFrame(const std::vector<std::string>& inputs) { Publish(msgtypes::MultiplayerFrame, MakeFrame(inputs)); }
  dtos::multiplayer::MultiplayerFrame MakeFrame(const std::vector<std::string>& inputs) {
    dtos::multiplayer::MultiplayerFrame frame;
    // The number advances even if the frame is put into a history instead of being sent, so the
    // frames made by one relay have no gaps.
    frame.set_frame(NextFrame++);
    frame.mutable_input()->Add(inputs.begin(), inputs.end());
    return frame;
  }

  int32_t NextFrame = 0;
  std::vector<core::MultiplayerInput> Received;

 private:
  // Nothing has to be polled, because the test publishes messages directly.
  Routine NetworkUpdate() override { co_return; }
  void SendMessage(OutgoingNetworkMessage message) override {
    Received.push_back(message.msg.As<core::MultiplayerInput>());
  }
};

// The frame written here is the sender's own number for the input. It isn't the frame the input
// runs in, which is that of the relay's frame carrying it.
std::string RelayedInput(int32_t frame, int32_t player, const std::string& unit) {
  core::MultiplayerInput input;
  input.set_frame(frame);
  input.mutable_input()->set_playernumber(player);
  AddCommand(input.mutable_input(), CommandAt<core::PreviewDeployCommand>(unit, {0, 0, 30}));
  return input.SerializeAsString();
}

class RelayPacing : public Pacing {
 protected:
  int32_t Frame() const { return match->Game().Controller().CurrentFrame(); }
  const SimulationData& Data() const { return match->Game().GameSimulationData(); }
  // A tick is a sixteenth of a simulated frame, so several frames within a few ticks mean that the
  // match is catching up.
  void Tick(int count = 1) { app.Frames(count, 1.0 / 256); }

  ScriptedRelay relay;
  // Declared after the relay it points to, so it is destroyed first. Being optional, it can also
  // be ended in the middle of a test.
  std::optional<TestMatch> match{std::in_place, app, TestMatchOptions{.Relay = &relay}};
};

TEST_F(RelayPacing, StartsWithThreeFramesInHandAndReportsWhenTheyRunOut) {
  // A relayed match ignores the request to pause.
  match->Game().SetPaused(true);
  EXPECT_FALSE(match->Game().Paused());
  relay.SendFrames(2);
  match->Play(1);
  EXPECT_EQ(Frame(), -1);

  relay.SendFrames(1);
  match->Give(core::ForfeitCommand());
  match->Play(2.5 * SIMULATED_FRAME);
  EXPECT_EQ(Frame(), 2);
  EXPECT_FALSE(Data().ConnectionIssue);
  match->Play(1);
  EXPECT_TRUE(Data().ConnectionIssue);
  ASSERT_THAT(relay.Received, SizeIs(1));  // no empty input is sent
  EXPECT_EQ(relay.Received[0].frame(), 3);

  relay.SendFrames(10);
  // Ten ticks last less than one simulated frame, yet frames 3 to 12 all run, one in each tick.
  Tick(10);
  EXPECT_FALSE(Data().ConnectionIssue);
  EXPECT_EQ(Frame(), 12);
  EXPECT_EQ(match->Game().Controller().GameResult(), nullptr);  // only what the relay sends back counts

  // The network report is sent when the match ends, so the match has to go before the events are
  // read.
  match.reset();
  ASSERT_THAT(events, SizeIs(1));
  const std::string report = ProtoUtils::ToJson(events[0]);
  for (const char* part :
       {"MultiplayerMatchNetworkLog", R"("lowestBufferSize":"0")", R"("connectionLostTimer":"0.953")"}) {
    EXPECT_THAT(report, HasSubstr(part));
  }
}

TEST_F(RelayPacing, LetsNobodyChangeTheMatch) {
  EXPECT_THROW(match->Game().ChangeSimulation([](GameModel&) {}), std::logic_error);
  EXPECT_FALSE(match->Game().WasChanged());
}

TEST_F(RelayPacing, HurriesThroughFiftyThreeFramesAndSkipsMore) {
  relay.SendFrames(53);
  Tick(11);
  EXPECT_EQ(Frame(), 9);
  // These 45 ticks last 0.18 seconds, enough for about three frames at normal speed. The match
  // hurries until three frames remain in hand.
  Tick(45);
  EXPECT_EQ(Data().BufferSize, 3);

  const int32_t before = Frame();
  // With the 3 in hand, 56 frames are now waiting. That is too many to hurry through, so a single
  // tick runs 53 of them and leaves 3.
  relay.SendFrames(53);
  Tick();
  EXPECT_EQ(Frame(), before + 53);
  EXPECT_EQ(Data().BufferSize, 3);

  // The clock has skipped too, so the match goes on at once.
  match->Play(2 * SIMULATED_FRAME);
  EXPECT_GT(Frame(), before + 53);
}

TEST_F(RelayPacing, HasFramesInHandAgainAfterTheRelayStoodStill) {
  relay.SendFrames(3);
  match->Play(2);
  // Frames arrive exactly as fast as they are played. The match can only regain a reserve by
  // holding back at first instead of playing each one on arrival.
  for (int i = 0; i < 8; ++i) {
    relay.SendFrames(1);
    match->Play(SIMULATED_FRAME);
  }
  EXPECT_FALSE(Data().ConnectionIssue);
  EXPECT_GE(Data().BufferSize, 2);
}

TEST_F(RelayPacing, SendsAgainOnlyWhatABrokenLinkHasLostAndKeepsItsOrder) {
  const auto give = [&] {
    match->Give(core::ForfeitCommand());
    relay.SendFrames(2);
    match->Play(2 * SIMULATED_FRAME);
  };
  relay.SendFrames(3);
  give();
  give();
  relay.ConnectionDisconnected.Raise();
  give();
  // The third command was given while the link was down, so only two were sent. Emptying Received
  // lets the next check count what is sent from here on.
  const std::vector<core::MultiplayerInput> sent = std::exchange(relay.Received, {});
  ASSERT_THAT(sent, SizeIs(2));

  dtos::multiplayer::MatchStart history;
  *history.add_msgs() = relay.MakeFrame({sent[0].SerializeAsString()});
  // The history contains the first input but not the second. So the second goes out again,
  // followed by the third, which has waited since the link broke.
  relay.Publish(msgtypes::MultiplayerMatchStart, history);
  ASSERT_THAT(relay.Received, SizeIs(2));
  EXPECT_EQ(relay.Received[0].frame(), sent[1].frame());
  EXPECT_GT(relay.Received[1].frame(), sent[1].frame());
}

TEST_F(RelayPacing, IsFrozenByNothingThatAPeerSends) {
  dtos::multiplayer::MatchStart start;
  *start.add_msgs() = relay.MakeFrame({"\xff\xff junk", RelayedInput(0, 7, "raiders"), RelayedInput(0, -1, "raiders")});
  *start.add_msgs() = relay.MakeFrame(
      {RelayedInput(900, 1, "warden"), RelayedInput(-5, 1, "raiders"), RelayedInput(-5, 1, "trebuchet")});
  relay.Publish(msgtypes::MultiplayerMatchStart, start);
  relay.SendFrames(3);
  match->Play(1);
  EXPECT_EQ(Frame(), 4);
  EXPECT_THAT(app.TakeErrors(), ElementsAre(HasSubstr("Could not dezerialize"), HasSubstr("unknown player 7"),
                                            HasSubstr("unknown player -1"), HasSubstr("duplicate frame (-5)")));

  // After a reconnection, all comes again.
  *start.add_msgs() = relay.MakeFrame({});
  // Frames 0 and 1 come a second time and are passed over, since they have been played. Only frame
  // 5 is new.
  relay.Publish(msgtypes::MultiplayerMatchStart, start);
  match->Play(1);
  EXPECT_EQ(Frame(), 5);

  const core::GameInput input = match->Game().Recorder().StopRecording("").input();
  ASSERT_THAT(input.inputframes(), ElementsAre(testing::Key(1)));
  std::vector<std::string> units;
  for (const auto& packed : GetPlayerInput(*GetFrame(input, 1), 1)->scommands()) {
    units.push_back(*EntityID(*ReadCommand(packed)));
  }
  // Inputs within a frame are ordered by the sender's number, not by arrival: -5 comes before 900.
  // The trebuchet repeats the number -5 and is dropped.
  EXPECT_THAT(units, ElementsAre("raiders", "warden"));
}

}  // namespace
}  // namespace game
