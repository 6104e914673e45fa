#include "engine/animation/method_runner.h"

#include <algorithm>
#include <utility>

#include "engine/app/app.h"

namespace game {
namespace {

Ref<MethodRunner>& CurrentMethodRunner() { return App::Current().Global<Ref<MethodRunner>>(); }

}  // namespace

MethodRunner& MethodRunner::Instance() {
  Ref<MethodRunner>& runner = CurrentMethodRunner();
  if (!runner) runner = SceneObject::Create("MethodRunner")->AddComponent<MethodRunner>();
  return *runner;
}

bool MethodRunner::IsActive() { return static_cast<bool>(CurrentMethodRunner()); }

void MethodRunner::Run(Callback callback) { Instance().callbacks_.push_back(std::move(callback)); }

void MethodRunner::Stop(const Callback& callback) {
  MethodRunner* runner = CurrentMethodRunner().Get();
  if (!runner) return;
  std::vector<Callback>& callbacks = runner->callbacks_;
  const auto found = std::ranges::find(callbacks, callback);
  if (found != callbacks.end()) {
    // Otherwise a callback that stops itself would make the next one miss this frame.
    if (static_cast<size_t>(found - callbacks.begin()) < runner->next_) --runner->next_;
    callbacks.erase(found);
  }
  // At once, so that a `Run` later in this frame doesn't go to a runner that is about to end.
  if (callbacks.empty()) runner->Owner().DestroyImmediate();
}

void MethodRunner::OnFrame() {
  for (next_ = 0; next_ < callbacks_.size();) {
    const Callback callback = callbacks_[next_++];
    if (callback && *callback) Guard(this, "a callback", *callback);
  }
}

}  // namespace game
