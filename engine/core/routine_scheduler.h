#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/core/clock.h"
#include "engine/core/object.h"
#include "engine/core/routine.h"

namespace game {

/// A routine that was started, with the time at which it goes on.
struct ScheduledRoutine final : Object {
  Routine Body;
  Ref<Object> Host;
  Wait::Kind WaitsFor = Wait::Kind::NextFrame;
  double WakeTime = 0;
  int64_t SleepFrame = 0;  // the frame in which it began to wait
  bool IsRunning = true;
};

/// Refers to a routine that was started. Dropping the handle doesn't stop the routine.
class RoutineHandle {
 public:
  RoutineHandle() = default;
  explicit RoutineHandle(ScheduledRoutine* routine) : routine_(routine) {}

  bool IsRunning() const { return routine_ && routine_->IsRunning; }
  /// Does nothing if the routine has ended.
  void Stop() const { (void)Release(); }
  /// Stops the routine and hands it over. Its local variables live for as long as the result.
  Routine Release() const;

 private:
  Ref<ScheduledRoutine> routine_;
};

/// Resumes the routines of one `App` when their waits are over, in the order in which they were started.
class RoutineScheduler {
 public:
  enum class Stage { FixedStep, Frame, EndOfFrame };

  explicit RoutineScheduler(const Clock& clock) : clock_(clock) {}

  /// Runs the first step. The host is named if the routine throws. The handle goes into the host's list before that
  /// step, so that the step can already stop the routine.
  RoutineHandle Start(Routine routine, Object* host, std::vector<RoutineHandle>* hostsRoutines);
  void Resume(Stage stage);
  /// Ends the routines that are members of dead objects, without waiting for their next step.
  void StopOrphans();

 private:
  bool IsDue(const ScheduledRoutine& routine, Stage stage) const;
  void Step(ScheduledRoutine* routine);

  const Clock& clock_;
  std::vector<std::unique_ptr<ScheduledRoutine>> routines_;
};

}  // namespace game
