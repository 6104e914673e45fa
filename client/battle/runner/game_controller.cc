/*
 * Simulates a match one frame at a time, on a thread of its own or inside the caller's call, and
 * hands each result to the main thread. A frame is requested through phase_, written into
 * simulated_, marked Done, and then observed by swapping that buffer with observed_ and raising
 * FrameSimulationFinished. The mutex guards just the phase and the stop flag; the model and
 * simulated_ need no lock, because the phase says which thread may touch them. ExecuteOnModel is
 * the exception: it parks the model thread through simulationInterupter_, and no frame can be
 * started or finished meanwhile.
 */
#include "client/battle/runner/game_controller.h"

#include <fmt/format.h>
#include <pthread.h>

#include <chrono>
#include <stdexcept>
#include <utility>

#include "base/log.h"
#include "client/battle/runner/entity_sampler.h"
#include "simulation/match/game_model.h"

namespace game {

GameController::GameController(std::unique_ptr<GameModel> model, GameControllerOptions options)
    : model_(std::move(model)),
      seed_(model_->Seed()),
      playerCount_(model_->PlayerCount()),
      frameDuration_(model_->FrameDuration()) {
  if (options.TakesSnapshots) entitySampler_ = std::make_unique<EntitySampler>(model_->ActiveEntities(), model_.get());
  model_->InputProcessor()->InvalidCommand.Add<&GameController::OnInvalidCommand>(this);
  // The state before the first frame is observed like a frame's result, so LastStateDelta is
  // filled from the start. No handler can have been added yet, so the event reaches nobody this
  // time.
  CollectState();
  ObserveResults();
  if (options.HasThread) modelThread_ = std::thread(&GameController::ExecuteModelThread, this);
}

GameController::~GameController() { Dispose(); }

void GameController::StartSimulateFrame(const core::GameInputFrame* input) {
  FinishFrame();
  if (GetPhase() != Phase::Idle) {  // a handler has started a frame
    throw std::logic_error("[GameController] New frame cannot be started while the model-thread is still executing.");
  }
  // A handler that ran in FinishFrame may have disposed the controller.
  RequireUsable();
  simulated_.State.InputFrame = input ? std::optional(*input) : std::nullopt;
  SetPhase(Phase::Requested);
  FrameSimulationStarted.Raise(++currentFrame_, input);
}

void GameController::Update() {
  // Without a thread no frame becomes Done by itself, so FinishFrame is called to simulate a
  // requested one here.
  if (!modelThread_.joinable() || GetPhase() == Phase::Done) FinishFrame();
}

void GameController::FinishFrame() {
  RequireUsable();
  if (!modelThread_.joinable() && GetPhase() == Phase::Requested) {
    Simulate();
    SetPhase(Phase::Done);
  }
  {
    std::unique_lock lock(mutex_);
    if (phase_ == Phase::Idle) return;
    phaseChanged_.wait(lock, [this] { return phase_ == Phase::Done; });
  }
  // Written before the rethrow, so the lines of a failed frame aren't lost. The phase then stays
  // Done and the error stays in simulated_, which makes the next call throw it again.
  WriteLogLines();
  if (simulated_.Error) std::rethrow_exception(simulated_.Error);
  // Idle is set before the handlers run, so one that calls FinishFrame returns at once instead of
  // observing the same frame twice.
  SetPhase(Phase::Idle);
  ObserveResults();
}

void GameController::ExecuteOnModel(const std::function<void(GameModel&)>& action) {
  if (isExecuting_) return action(*model_);
  RequireUsable();
  simulationInterupter_.Interupt();
  isExecuting_ = true;
  // The error is held back until Resume has run, because the model thread would otherwise stay
  // parked.
  std::exception_ptr error;
  try {
    action(*model_);
  } catch (...) {
    error = std::current_exception();
  }
  isExecuting_ = false;
  simulationInterupter_.Resume();
  if (error) std::rethrow_exception(error);
}

void GameController::Dispose() {
  if (isDisposed_) return;
  RequireUsable();
  isDisposed_ = true;
  {
    // Set under the mutex, so the thread can't check its condition, miss the change and then sleep
    // through the notification.
    const std::lock_guard lock(mutex_);
    isStopping_ = true;
  }
  phaseChanged_.notify_all();
  if (modelThread_.joinable()) modelThread_.join();  // a frame is short, so one that is running may finish
  if (entitySampler_) entitySampler_->Dispose();
  model_->Dispose();
}

GameController::Phase GameController::GetPhase() {
  const std::lock_guard lock(mutex_);
  return phase_;
}

void GameController::SetPhase(Phase phase) {
  {
    const std::lock_guard lock(mutex_);
    phase_ = phase;
  }
  phaseChanged_.notify_all();
}

void GameController::RequireUsable() const {
  if (isDisposed_) throw std::logic_error("[GameController] The match has been disposed");
  // Waiting for a parked thread would never end.
  if (isExecuting_) throw std::logic_error("[GameController] An action on the model can't use the controller");
}

void GameController::ExecuteModelThread() {
#ifdef __linux__
  pthread_setname_np(pthread_self(), "GameModelThread");
#endif
  for (;;) {
    {
      std::unique_lock lock(mutex_);
      phaseChanged_.wait(lock, [this] { return phase_ == Phase::Requested || isStopping_; });
      // Checked before Running is set, so a frame that is still only requested is dropped on
      // disposal.
      if (isStopping_) return;
      phase_ = Phase::Running;
    }
    Simulate();
    SetPhase(Phase::Done);
  }
}

void GameController::Simulate() {
  const auto start = std::chrono::steady_clock::now();  // only for display to developers
  simulationInterupter_.StartWork();
  const LogRedirect keep(
      [this](LogType type, const std::string& text) { simulated_.LogLines.emplace_back(type, text); });
  try {
    const std::optional<core::GameInputFrame>& input = simulated_.State.InputFrame;
    model_->SimulateFrame(input ? &*input : nullptr, &simulationInterupter_);
    CollectState();
  } catch (...) {
    simulated_.Error = std::current_exception();
  }
  simulated_.Interupts = simulationInterupter_.StopWork();
  simulated_.Duration = std::chrono::duration<float>(std::chrono::steady_clock::now() - start).count();
}

void GameController::CollectState() {
  simulated_.State.StartTime = model_->FrameStartTime();
  simulated_.State.EndTime = model_->FrameEndTime();
  if (entitySampler_) entitySampler_->Flush(&simulated_.State.GameItems);
}

void GameController::OnInvalidCommand(int32_t playerNumber, const google::protobuf::Any& packed) {
  // Keeps the first text of a frame, such as "unreadable command of player 1" when ReadCommand
  // returns nothing.
  if (!simulated_.InvalidCommand.empty()) return;
  const std::optional<GameCommand> command = ReadCommand(packed);
  const auto getName = [](const auto& message) { return message.GetDescriptor()->name(); };
  simulated_.InvalidCommand =
      fmt::format("{} of player {}", command ? std::visit(getName, *command) : "unreadable command", playerNumber);
}

/// Only the first of a match, because an opponent may send as many as they like.
void GameController::ReportInvalidCommand() {
  // Emptied here because the buffers are swapped: a text left in observed_ would come back in
  // simulated_ and make OnInvalidCommand ignore the next one.
  const std::string command = std::exchange(observed_.InvalidCommand, {});
  if (command.empty() || std::exchange(hasReportedInvalidCommand_, true)) return;
  Log::Warning("[GameController] Refused the {} in frame {}.", command, model_->CurrentFrame());
}

/// Only the main thread's lines reach the crash report and the testers.
void GameController::WriteLogLines() {
  for (const auto& [type, text] : std::exchange(simulated_.LogLines, {})) Log::Write(type, text);
}

void GameController::ObserveResults() {
  // Swapped before the event, so a handler finds the same state in its argument and in
  // LastStateDelta.
  std::swap(observed_, simulated_);
  ReportInvalidCommand();
  gameFinished_ = model_->GameFinished();
  if (!gameResult_ && model_->GameResult()) gameResult_ = *model_->GameResult();
  FrameSimulationFinished.Raise(*model_, observed_.State);
}

}  // namespace game
