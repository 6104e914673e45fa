#include "engine/core/routine.h"

#include <stdexcept>

#include "base/scope_exit.h"

namespace game {

Routine::~Routine() {
  if (!promise_) return;
  if (promise_->isStepping_) {
    promise_->isStopped_ = true;
  } else {
    promise_->Handle().destroy();
  }
}

bool Routine::Step() {
  RoutinePromise* promise = promise_;  // the step may destroy this handle
  if (!promise) return false;
  if (promise->isStepping_) throw std::logic_error("[Routine] A routine can't be stepped from inside its own step.");
  promise->isStepping_ = true;
  const ScopeExit finish([promise] {
    promise->isStepping_ = false;
    if (promise->isStopped_) promise->Handle().destroy();
  });
  return promise->Step(*promise) && promise->MayContinue(*promise);
}

Wait Routine::CurrentWait() const { return promise_ ? promise_->wait_ : Wait(); }

bool Routine::FreeOrphans() {
  if (!promise_) return false;
  if (promise_->IsOrphan()) {
    *this = {};
    return false;
  }
  promise_->awaited_.FreeOrphans();
  return true;
}

bool RoutinePromise::Step(const RoutinePromise& outermost) {
  while (MayContinue(outermost)) {
    if (isAwaitingRoutine_) {
      try {
        if (awaited_.promise_ && awaited_.promise_->Step(outermost)) {
          wait_ = awaited_.CurrentWait();
          return true;
        }
      } catch (...) {
        error_ = std::current_exception();
      }
      awaited_ = {};
      isAwaitingRoutine_ = false;
      continue;
    }
    Handle().resume();
    if (!Handle().done() && !isAwaitingRoutine_) return true;
  }
  RethrowError();
  return false;
}

bool RoutinePromise::MayContinue(const RoutinePromise& outermost) {
  return !Handle().done() && !outermost.isStopped_ && !IsOrphan();
}

void RoutinePromise::RethrowError() {
  if (error_) std::rethrow_exception(std::exchange(error_, nullptr));
}

}  // namespace game
