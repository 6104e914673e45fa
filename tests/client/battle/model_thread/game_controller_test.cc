/*
 * Drives a GameController through small duels, in several tests both with and without a model
 * thread, and expects the same results either way. ControlledDuel builds the model, hands it to
 * the controller and listens at two points: InFrame runs inside the simulation of a frame,
 * Observed collects the frames the controller reports as finished. A test sets InFrame before the
 * first StartSimulateFrame, then steps the match with StartSimulateFrame, Update and FinishFrame.
 * The last two tests use the controller without a thread to check the recorded state deltas and
 * the inputs of a human player.
 */
#include "client/battle/runner/game_controller.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <latch>

#include "base/log.h"
#include "client/battle/runner/player_controllers.h"
#include "simulation/combat/health_component.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/physics/transform_component.h"
#include "tests/simulation/match/duel.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

/// A controller for a small duel, with a hook at the end of each simulated frame.
class ControlledDuel {
 public:
  explicit ControlledDuel(bool hasThread) {
    std::unique_ptr<GameModel> model = duel_.Build();
    Model = model.get();
    Model->FrameEnded.Add<&ControlledDuel::OnFrameEnded>(this);
    Game.emplace(std::move(model), GameControllerOptions{.HasThread = hasThread});
    Game->FrameSimulationFinished.Add<&ControlledDuel::OnObserved>(this);
  }
  // The body runs before any member is destroyed. Without it duel_, declared last, would be
  // destroyed before the controller that runs the model built from it.
  ~ControlledDuel() { Game.reset(); }

  // With a model thread this runs on that thread, so whatever it shares with the test needs its
  // own synchronisation, such as the latches below.
  std::function<void(int32_t frame)> InFrame = [](int32_t) {};
  std::vector<int32_t> Observed;
  // Ownership has moved into the controller, so this pointer is of use only while Game holds the
  // model.
  GameModel* Model;
  std::optional<GameController> Game;

 private:
  void OnFrameEnded(GameModel*, int32_t frame, const core::GameInputFrame*) { InFrame(frame); }
  void OnObserved(GameModel& model, const ObjectStateBuffer&) { Observed.push_back(model.CurrentFrame()); }

  Duel duel_;
};

// Both players deploy in the same frame on opposite sides: player 0 at z = -30, player 1 at z =
// 30.
core::GameInputFrame DeploySwordsmen() {
  core::GameInputFrame input;
  for (const int32_t player : {0, 1}) {
    Add(&input, InputOf<core::DeployCommand>(player, {At<core::DeployCommand>("swordsman", {0, 0, player * 60 - 30})}));
  }
  return input;
}

TEST(GameControllerThreads, ObservesEachFrameOnceAndUpdateNeverWaits) {
  ControlledDuel duel(true);
  std::latch entered(1), released(1);
  // Frame 1 is held open until the test releases it, which makes the moment in the middle of a
  // simulation repeatable.
  duel.InFrame = [&](int32_t frame) {
    if (frame != 1) return;
    entered.count_down();
    released.wait();
  };
  duel.Game->StartSimulateFrame(nullptr);
  // Starting frame 1 has to finish frame 0 first, which is why frame 0 is already observed below
  // while frame 1 still hangs.
  duel.Game->StartSimulateFrame(nullptr);
  entered.wait();
  // If Update waited for the running frame, the test would hang here, because the latch is
  // released only further down.
  duel.Game->Update();
  EXPECT_THAT(duel.Observed, ElementsAre(0));
  EXPECT_EQ(duel.Game->CurrentFrame(), 1);

  released.count_down();
  while (duel.Observed.size() < 2) duel.Game->Update();
  // Frame 1 has been reported by now, so neither this Update nor FinishFrame may report it a
  // second time.
  duel.Game->Update();
  duel.Game->FinishFrame();
  EXPECT_THAT(duel.Observed, ElementsAre(0, 1));
}

TEST(GameControllerThreads, GivesTheSameMatchHoweverItIsInterrupted) {
  const core::GameInputFrame input = DeploySwordsmen();
  Duel plain;
  const std::unique_ptr<GameModel> expected = plain.Build();
  for (int frame = 0; frame < 400; ++frame) expected->SimulateFrame(frame % 100 == 0 ? &input : nullptr);

  for (const bool hasThread : {false, true}) {
    ControlledDuel duel(hasThread);
    for (int frame = 0; frame < 400; ++frame) {
      duel.Game->StartSimulateFrame(frame % 100 == 0 ? &input : nullptr);
      // Between zero and three interruptions follow each frame, so the model is entered at varying
      // moments. The nested call checks that ExecuteOnModel can be used from within itself.
      for (int i = 0; i < frame % 4; ++i) {
        duel.Game->ExecuteOnModel(
            [&](GameModel&) { duel.Game->ExecuteOnModel([](GameModel& model) { EXPECT_NE(model.StateHash(), 0U); }); });
        duel.Game->Update();
      }
    }
    // Finishing a frame from inside ExecuteOnModel is refused, and the error passes through to the
    // caller. The controller stays usable: the next FinishFrame completes the last of the 400
    // frames.
    EXPECT_THROW(duel.Game->ExecuteOnModel([&](GameModel&) { duel.Game->FinishFrame(); }), std::logic_error);
    duel.Game->FinishFrame();
    EXPECT_EQ(duel.Observed.size(), 400U);
    EXPECT_EQ(duel.Model->StateHash(), expected->StateHash());
  }
}

TEST(GameControllerThreads, BringsWhatAFrameLogsToTheMainThread) {
  for (const bool hasThread : {false, true}) {
    std::vector<std::string> lines;
    // The lines go into a plain vector without a lock, which relies on the controller handing them
    // over on the test's thread.
    const LogRedirect redirect([&](LogType, const std::string& text) { lines.push_back(text); });
    ControlledDuel duel(hasThread);
    duel.InFrame = [](int32_t frame) { Log::Warning("in frame {}", frame); };
    duel.Game->StartSimulateFrame(nullptr);
    duel.Game->StartSimulateFrame(nullptr);
    duel.Game->FinishFrame();
    EXPECT_THAT(lines, ElementsAre("in frame 0", "in frame 1"));
  }
}

TEST(GameControllerThreads, KeepsThrowingTheErrorOfAFrame) {
  for (const bool hasThread : {false, true}) {
    ControlledDuel duel(hasThread);
    duel.InFrame = [](int32_t frame) { frame == 1 ? throw std::runtime_error("broken rule") : void(); };
    duel.Game->StartSimulateFrame(nullptr);
    // Frame 1 fails in here, yet this call must not throw, even without a thread. The error is
    // kept for the calls that follow.
    duel.Game->StartSimulateFrame(nullptr);
    const auto throwsIt = ThrowsMessage<std::runtime_error>("broken rule");
    EXPECT_THAT([&] { duel.Game->StartSimulateFrame(nullptr); }, throwsIt);
    // Throwing the error once doesn't use it up: Update throws it again after StartSimulateFrame
    // has. The match stays at frame 1, which is never reported as observed.
    EXPECT_THAT([&] { duel.Game->Update(); }, throwsIt);
    EXPECT_EQ(duel.Game->CurrentFrame(), 1);
    EXPECT_THAT(duel.Observed, ElementsAre(0));
  }
}

TEST(GameControllerThreads, ReportsTheFirstInvalidCommandOfAMatch) {
  std::vector<std::string> lines;
  const LogRedirect capture([&](LogType, const std::string& text) { lines.push_back(text); });
  core::GameInputFrame cheats;
  Add(&cheats, InputOf<core::DebugWinCommand>(1, {{}, {}}));
  ControlledDuel duel(true);
  duel.Game->StartSimulateFrame(nullptr);
  // The command comes in frames 1 and 2, but only its first refusal is logged.
  for (int i = 0; i < 2; ++i) duel.Game->StartSimulateFrame(&cheats);
  duel.Game->FinishFrame();
  EXPECT_THAT(lines, ElementsAre("[GameController] Refused the DebugWinCommand of player 1 in frame 1."));
}

TEST(GameControllerThreads, CanBeDisposedAtAnyMoment) {
  const core::GameInputFrame input = DeploySwordsmen();
  for (int i = 0; i < 40; ++i) {
    ControlledDuel duel(true);
    // Zero to three frames are started, with a yield in every third round, so Dispose meets the
    // thread idle, at work or just done. The destructor of ControlledDuel then resets a controller
    // that is already disposed.
    for (int frame = 0; frame < i % 4; ++frame) duel.Game->StartSimulateFrame(&input);
    if (i % 3 == 0) std::this_thread::yield();
    duel.Game->Dispose();
    EXPECT_FALSE(duel.Game->Running());
    EXPECT_THROW(duel.Game->ExecuteOnModel([](GameModel&) {}), std::logic_error);
    EXPECT_THROW(duel.Game->StartSimulateFrame(nullptr), std::logic_error);
  }
}

TEST(EntitySampler, RecordsWhatChangedAtTheTimeOfTheChange) {
  ControlledDuel duel(false);
  // The reference is taken once and read again after each frame, so it relies on the controller
  // refilling the same list.
  const auto& items = duel.Game->LastStateDelta().GameItems;
  EXPECT_EQ(items.size(), duel.Model->ActiveEntities()->Members().size());
  const auto simulate = [&] {
    duel.Game->StartSimulateFrame(nullptr);
    duel.Game->FinishFrame();
  };
  const auto describe = [&](const Entity* entity, const ComponentType& type) {
    std::string text;
    for (const auto& item : items) {
      if (item->UID != entity->UID()) continue;
      for (const ComponentSnapshot& each : item->Snapshots(type)) {
        // The number of the snapshot type picks the letter: 0 gives F, 1 gives C and 2 gives X.
        // Components other than a transform print 0 as their position.
        const auto* transform = ComponentAs<TransformComponent>(each.ComponentValue.get());
        text += fmt::format("{}{}@{} ", "FCX"[static_cast<int>(each.SnapshotType)],
                            transform ? static_cast<int>(transform->Position().X) : 0, static_cast<double>(each.Time));
      }
    }
    return text;
  };

  Entity* wall = duel.Model->Scene()->Spawn("wall", [](Entity* entity) { SetPosition(entity, {1, 0, 0}); });
  Recorder* timeline = duel.Model->Scene()->Get("1")->TryGetComponent<IRecordable>()->Recorder();
  for (const auto& [time, x] : {std::pair(0.1875, 2), {0.25, 3}, {0.25, 4}, {0.5, 5}}) {
    // The action runs later, during a frame, so x is copied into it rather than referenced from
    // the loop.
    timeline->Record(Fixed(time), [wall, x = x] { SetPosition(wall, {x, 0, 0}); });
  }
  timeline->Record(Fixed(0.5), [wall] { wall->AddComponent<DeadComponent>(); });
  duel.InFrame = [wall](int32_t) { SetPosition(wall, GetPosition(wall)); };  // which is no change

  simulate();
  // Two changes fall on time 0.25, to 3 and then to 4. They leave one snapshot with the later
  // value, so 3 doesn't appear.
  EXPECT_EQ(describe(wall, component_type<TransformComponent>), "F1@0 C2@0.1875 C4@0.25 ");
  simulate();
  EXPECT_EQ(describe(wall, component_type<TransformComponent>), "");
  simulate();
  EXPECT_EQ(describe(wall, component_type<TransformComponent>), "X5@0.5 ");
  EXPECT_EQ(describe(wall, component_type<DeadComponent>), "F0@0.5 ");
}

TEST(HumanPlayerController, TakesAnotherArmyOnlyBeforeTheFirstFrame) {
  ControlledDuel duel(false);
  const PlayerFaction& faction = *duel.Model->GetPlayerFaction(1);
  HumanPlayerController human(faction.PlayerData);
  const core::PlayableArmy archers = Duel::Player("", {"archer"}).army();
  EXPECT_THAT([&] { human.UpdateArmy(archers); }, ThrowsMessage<std::logic_error>(HasSubstr("hasn't started")));

  human.StartGame(1, faction.DeployArea, duel.Model->EntityLibrary(), *duel.Game);
  human.UpdateArmy(archers);
  duel.Game->StartSimulateFrame(nullptr);
  // One simulated frame closes the choice of army. The refused call leaves the archers in place,
  // both in the model and in the player's data.
  EXPECT_THROW(human.UpdateArmy(faction.PlayerData.army()), std::logic_error);
  EXPECT_THAT(faction.DeployableUnits(), ElementsAre("archer"));
  EXPECT_EQ(human.PlayerData().army().units_size(), 1);

  human.RecordCommand(At<core::PreviewDeployCommand>("archer", {}));
  // A newer preview replaces the one still waiting, so one command is flushed. Flushing also
  // empties the inputs, and the second flush holds nothing but the player number.
  human.RecordCommand(At<core::PreviewDeployCommand>("archer", {1, 0, 0}));
  EXPECT_EQ(human.FlushInputs().scommands_size(), 1);
  EXPECT_EQ(ProtoUtils::ToJson(human.FlushInputs()), R"({"playerNumber":1})");
}

}  // namespace
}  // namespace game
