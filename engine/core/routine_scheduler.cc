#include "engine/core/routine_scheduler.h"

#include <utility>

#include "engine/core/guard.h"

namespace game {

Routine RoutineHandle::Release() const {
  if (!IsRunning()) return {};
  routine_->IsRunning = false;
  return std::move(routine_->Body);
}

RoutineHandle RoutineScheduler::Start(Routine routine, Object* host, std::vector<RoutineHandle>* hostsRoutines) {
  ScheduledRoutine* started = routines_.emplace_back(std::make_unique<ScheduledRoutine>()).get();
  started->Body = std::move(routine);
  started->Host = host;
  const RoutineHandle handle(started);
  std::erase_if(*hostsRoutines, [](const RoutineHandle& other) { return !other.IsRunning(); });
  hostsRoutines->push_back(handle);
  Step(started);
  return handle;
}

void RoutineScheduler::Resume(Stage stage) {
  // Routines that are started meanwhile have had their step.
  for (size_t i = 0, count = routines_.size(); i < count; ++i) {
    if (IsDue(*routines_[i], stage)) Step(routines_[i].get());
  }
  if (stage == Stage::EndOfFrame) std::erase_if(routines_, [](const auto& routine) { return !routine->IsRunning; });
}

void RoutineScheduler::StopOrphans() {
  for (size_t i = 0; i < routines_.size(); ++i) {  // the list may grow
    if (!routines_[i]->Body.FreeOrphans()) routines_[i]->IsRunning = false;
  }
}

bool RoutineScheduler::IsDue(const ScheduledRoutine& routine, Stage stage) const {
  if (!routine.IsRunning) return false;
  if (routine.WaitsFor == Wait::Kind::FixedStep) return stage == Stage::FixedStep;
  if (routine.WaitsFor == Wait::Kind::EndOfFrame) return stage == Stage::EndOfFrame;
  if (stage != Stage::Frame || routine.SleepFrame == clock_.FrameCount()) return false;
  return IsTimeReached(routine.WaitsFor == Wait::Kind::RealTime ? clock_.RealTime() : clock_.GameTime(),
                       routine.WakeTime);
}

void RoutineScheduler::Step(ScheduledRoutine* routine) {
  bool isWaiting = false;
  Guard(routine->Host.Get(), "a routine", [&] { isWaiting = routine->Body.Step(); });
  if (!isWaiting) return RoutineHandle(routine).Stop();
  const Wait wait = routine->Body.CurrentWait();
  routine->WaitsFor = wait.For;
  routine->WakeTime = wait.Duration + (wait.For == Wait::Kind::RealTime ? clock_.RealTime() : clock_.GameTime());
  routine->SleepFrame = clock_.FrameCount();
}

}  // namespace game
