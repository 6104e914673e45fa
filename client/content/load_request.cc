#include "client/content/load_request.h"

#include <fmt/format.h>

#include <stdexcept>

#include "engine/app/routine_runner.h"

namespace game {
namespace {

Routine RunWhileHolding([[maybe_unused]] std::shared_ptr<BaseLoadRequest> request, Routine work) { co_await work; }

}  // namespace

void BaseLoadRequest::Load() {
  if (state_ != StateEnum::Unloaded) return;
  state_ = StateEnum::Loading;
  DoLoad();
}

void BaseLoadRequest::Unload() {
  state_ = StateEnum::Unloaded;
  work_.Stop();
}

void BaseLoadRequest::Run(Routine work) {
  work_ = RoutineRunner::Run(RunWhileHolding(shared_from_this(), std::move(work)));
}

void BaseLoadRequest::ThrowMissingResult() const {
  throw std::runtime_error(
      fmt::format("[BaseLoadRequest-{}] Asset '{}' is null.", GetClassName(typeid(*this)), assetName_));
}

}  // namespace game
