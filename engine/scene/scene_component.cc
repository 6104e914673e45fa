#include "engine/scene/scene_component.h"

#include <stdexcept>
#include <utility>

#include "base/log.h"
#include "engine/assets/codecs.h"
#include "engine/core/guard.h"
#include "engine/scene/scene_graph.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace game {
namespace {

Routine CallAfter(double delay, std::function<void()> action) {
  co_await Seconds(delay);
  action();
}

}  // namespace

void SceneComponent::SetEnabled(bool isEnabled) {
  if (isEnabled_ == isEnabled) return;
  Owner().RequireInCurrentScene();
  isEnabled_ = isEnabled;
  Refresh();
}

RoutineHandle SceneComponent::Start(Routine routine) {
  SceneGraph& graph = Owner().Graph();
  // These would have stopped the routine in a moment anyway, so they are no mistake.
  if (isFinished_ || Owner().IsBeingDestroyed() || !graph.IsOpen()) return {};
  if (!Owner().IsActive()) {
    Log::Error("[SceneComponent] {} can't start a routine, because its object is inactive.", DebugName());
    return {};
  }
  return graph.Routines().Start(std::move(routine), this, &routines_);
}

RoutineHandle SceneComponent::CallLater(double delay, std::function<void()> action) {
  return Start(CallAfter(delay, std::move(action)));
}

void SceneComponent::StopAllRoutines() {
  if (routines_.empty()) return;
  for (const RoutineHandle& routine : std::exchange(routines_, {})) routine.Stop();
}

void SceneComponent::DestroyImmediate() {
  if (isFinished_) return;
  if (this == &GetTransform())
    throw std::logic_error("[SceneComponent] A transform is only destroyed with its object.");
  Owner().RequireInCurrentScene();
  Finish();
  if (IsAlive()) Owner().Remove(this);  // unless a callback destroyed the whole object
}

std::string SceneComponent::DebugName() const { return fmt::format("{} on '{}'", Object::DebugName(), Owner().Path()); }

void SceneComponent::DescribeBuiltIn(Fields& fields) {
  fields.Add("enabled", isEnabled_);
  fields.Add("SetEnabled", &SceneComponent::SetEnabled);
}

void SceneComponent::Refresh() {
  // The routines are freed last, because the destructors of their local variables may activate the object again. Before
  // `OnDisabled`, that would leave the component without its routines and without an `OnEnabled` to start them anew.
  std::vector<Routine> stopped;
  if (!Owner().IsActive()) {
    for (const RoutineHandle& routine : std::exchange(routines_, {})) stopped.push_back(routine.Release());
  }
  if (phase_ == Phase::New && Owner().IsActive() && !isFinished_) {
    phase_ = Phase::Creating;
    Guard(this, "OnCreated", [this] { OnCreated(); });
    phase_ = Phase::Created;
  }
  const bool shouldRun = isEnabled_ && Owner().IsActive() && !isFinished_ && phase_ >= Phase::Created;
  if (shouldRun == isRunning_) return;
  isRunning_ = shouldRun;
  if (isRunning_) {
    Owner().graph_->OnComponentEnabled(this);
    Guard(this, "OnEnabled", [this] { OnEnabled(); });
  } else {
    Guard(this, "OnDisabled", [this] { OnDisabled(); });
  }
}

void SceneComponent::Finish() {
  if (std::exchange(isFinished_, true)) return;
  StopAllRoutines();
  Refresh();
  if (phase_ != Phase::New) Guard(this, "OnDestroyed", [this] { OnDestroyed(); });
}

void SceneComponent::Notify(void (SceneComponent::*callback)(), std::string_view name) {
  if (phase_ != Phase::New && !isFinished_) Guard(this, name, [&] { (this->*callback)(); });
}

}  // namespace game
