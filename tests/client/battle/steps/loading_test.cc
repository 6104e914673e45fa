/*
 * Runs the loading screen and the player of recorded matches without the flow around them. Show
 * spawns a screen and gives it the event and data channels that it would get from the flow; the
 * tests put players and a siege into the data first, let frames pass, and then look at the events,
 * errors and progress that were collected. One short replay, written by MakeReplayText, serves
 * both screens.
 */
#include <gmock/gmock.h>

#include "client/battle/steps/battle_data_keys.h"
#include "client/battle/steps/game_preloading.h"
#include "client/battle/steps/intro_match_player.h"
#include "simulation/match/game_input.h"
#include "tests/client/battle/test_match.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

/// A siege in which the player deploys once, and gives up in frame 20.
std::string MakeReplayText() {
  dtos::validation::ValidateGame replay;
  replay.set_player("a");
  dtos::validation::MatchRecord& match = *replay.mutable_match();
  // A version that fits no build: the replay is expected to play all the same.
  match.set_version("of another day");
  match.set_zozizdataid("start_1");
  *match.add_players() = MakeTestPlayer("a", {"raiders"});
  for (const auto& [frame, command] :
       {std::pair<int32_t, GameCommand>(5, CommandAt<core::DeployCommand>("raiders", {0, 0, -30})),
        {20, core::ForfeitCommand()}}) {
    // The recorded input is a map from frame number to the players' commands, so frames without a
    // command, such as 6 to 19, have no entry.
    AddCommand((*match.mutable_input()->mutable_inputframes())[frame].add_players(), command);
  }
  return ProtoUtils::ToJson(replay);
}

class BattleScreens : public testing::Test {
 protected:
  /// Gives the screen's one part its channels, as the flow would.
  template <class Part>
  Ref<Part> Show(const std::string& asset) {
    ShowNoGraphics();
    const Ref<Part> part = app.Spawn(asset)->GetComponent<Part>();
    const auto channel = std::make_shared<EventChannel>();
    channel->EventFired.Subscribe(&app, [this](const std::string& name, const EventData&) { events.push_back(name); });
    part->RegisterEventChannel(channel);
    part->RegisterDataChannel(data);
    return part;
  }

  /// Runs a loading screen to its end, and returns the names that it asked for, whether they exist or not.
  std::vector<std::string> Preload(const std::string& asset) {
    const Ref<GamePreloading> loading = Show<GamePreloading>(asset);
    loading->LoadProgressChanged.Subscribe(&app, [this](float value) { progress.push_back(value); });
    loading->ProgressTextChanged.Subscribe(&app, [this](const std::string& value) { progressText = value; });
    // Runs until the first event, for at most 1000 * 0.25 = 250 seconds of game time. The long
    // frames let an asset that never loads reach its timeout quickly.
    for (int i = 0; i < 1000 && events.empty(); ++i) app.Frames(1, 0.25);
    // Ten more frames would reveal a second event, as the check below wants exactly one.
    app.Frames(10);
    EXPECT_THAT(events, ElementsAre("Loaded"));
    errors = app.TakeErrors();
    return {loading->AssetList().begin(), loading->AssetList().end()};
  }

  std::string GraphicOf(const std::string& blueprint) const {
    // For a blueprint that exists; value() throws if it has no graphic, so a wrong name in a test
    // does not pass unnoticed.
    return GetGraphic(Services::Get<ResourceManagerService>().LoadBlueprints()->GetAsset()->Get(blueprint)).value();
  }

  ClientApp app{
      {{"replay.json", MakeReplayText()},
       {"extra.yaml", "{}"},
       {"load.yaml", "GamePreloading: {showProgressText: true, additionalResources: [extra.yaml, replay.json]}"},
       {"load_replay.yaml", "GamePreloading: {matchReplayFile: replay.json}"},
       {"play.yaml", "IntroMatchPlayer: {replayFile: replay.json, frameInterval: 0.125}"},
       {"play_nothing.yaml", "IntroMatchPlayer: {replayFile: missing.json}"}},
      {.Drawing = Draws::Never}};
  std::shared_ptr<DataChannel> data = std::make_shared<DataChannel>();
  std::vector<std::string> events;
  std::vector<std::string> errors;
  std::vector<float> progress;
  std::string progressText;
};

TEST_F(BattleScreens, PreloadTheMapAndTheArmiesWithTheirPowersPastAnAssetThatFails) {
  data->Set(ZOZIZ_DATA_ID, "start_1");
  // The army names a unit that does not exist, which must not stop the loading of the others.
  data->Set(PLAYERS, {std::make_shared<RemotePlayerController>(MakeTestPlayer("a", {"berserker", "unknown"}))});
  const std::vector<std::string> names = Preload("load.yaml");
  const Entity* hero = Services::Get<ResourceManagerService>().LoadBlueprints()->GetAsset()->Get("berserker");
  EXPECT_THAT(names, testing::IsSupersetOf({GraphicOf("rock"), GraphicOf("berserker"), GetPreviewGraphic(hero).value(),
                                            GraphicOf(GetPowers(hero).at(0)), std::string("extra.yaml")}));
  EXPECT_THAT(names, testing::Not(Contains(GraphicOf("raiders"))));
  // The replay is a text and not a graphic, so it serves as the asset that fails. The screen must
  // report it and still finish.
  EXPECT_THAT(errors, Contains("[GamePreloading] Loading asset (replay.json) timed out"));
  // Progress is reported once more than there are names, and the last report is 1.
  EXPECT_EQ(progress.size(), names.size() + 1);
  EXPECT_EQ(progress.back(), 1);
  EXPECT_EQ(progressText, fmt::format("{0}/{0}", names.size()));
}

TEST_F(BattleScreens, PreloadForAReplay) {
  data->Set(PLAYERS, {});
  // The list of players is empty, so the raiders can have come only from the army in the replay.
  EXPECT_THAT(Preload("load_replay.yaml"), testing::IsSupersetOf({GraphicOf("rock"), GraphicOf("raiders")}));
  EXPECT_EQ(progressText, "");
}

TEST_F(BattleScreens, CanBeLeftAtAnyMomentOfTheirLoading) {
  data->Set(PLAYERS, {});
  // Destroys both screens after 0 to 7 frames, to hit the different stages of their loading. The
  // 50 frames after that give a late result the chance to arrive, and it must neither leave a
  // controller in the data nor fire an event.
  for (int frames = 0; frames < 8; ++frames) {
    const Ref<GamePreloading> loading = Show<GamePreloading>("load_replay.yaml");
    const Ref<IntroMatchPlayer> playing = Show<IntroMatchPlayer>("play.yaml");
    app.Frames(frames);
    loading->Owner().DestroyImmediate();
    playing->Owner().DestroyImmediate();
    app.Frames(50);
    EXPECT_FALSE(data->Has("GameController"));
  }
  EXPECT_THAT(events, IsEmpty());
  app.TakeErrors();  // about graphics that the content may lack
}

TEST_F(BattleScreens, ReplayAMatchAtTheirOwnPace) {
  app->Global<GameControllerOptions>().HasThread = false;
  const Ref<IntroMatchPlayer> playing = Show<IntroMatchPlayer>("play.yaml");
  app.Frames(32 * 2, 1.0 / 32);
  GameController* controller = data->Get(IntroMatchPlayer::GAME_CONTROLLER);
  ASSERT_NE(controller, nullptr);
  // 64 frames of 1/32 s are 2 seconds. At an interval of 0.125 s that makes 16 simulated frames,
  // and the check allows 14 to 16. The time scale of 0.5 slows the rest of the scene to the same
  // pace.
  EXPECT_NEAR(controller->CurrentFrame(), 15, 1);
  EXPECT_EQ(Time().TimeScale(), 0.5f);
  controller->ExecuteOnModel([](GameModel& model) {
    EXPECT_TRUE(model.GetPlayerFaction(0)->HasUnitsInScene());
    EXPECT_FALSE(model.GetPlayerFaction(0)->CanDeployUnit(model.CurrentTime())) << "the cooldown is as it was";
  });
  EXPECT_THAT(events, IsEmpty());

  // Two more seconds bring the replay to about frame 32, past the surrender in frame 20 that ends
  // it.
  app.Frames(32 * 2, 1.0 / 32);
  EXPECT_THAT(events, ElementsAre("Replay-Ended"));
  // Disabling the player must give back the normal time scale and remove the view of the match.
  playing->SetEnabled(false);
  EXPECT_EQ(Time().TimeScale(), 1);
  for (const SceneObject* root : app->GetScene().Roots()) EXPECT_NE(root->Name(), "GameView");
}

TEST_F(BattleScreens, EndAReplayThatIsMissing) {
  Show<IntroMatchPlayer>("play_nothing.yaml");
  app.Frames(3);
  // A replay that cannot be read ends with the same event as one that was played, so a flow that
  // waits for it can go on.
  EXPECT_THAT(events, ElementsAre("Replay-Ended"));
  EXPECT_THAT(app.TakeErrors(), ElementsAre(HasSubstr("missing.json")));
}

}  // namespace
}  // namespace game
