#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>

#include "engine/app/app.h"
#include "engine/assets/codecs.h"

namespace game {

/// What the probes of one `App` have been through.
struct ProbeLog {
  static ProbeLog& Current() { return App::Current().Global<ProbeLog>(); }
  /// The entries since the last call, as "Object.moment Object.moment".
  static std::string Take() { return std::exchange(Current().Trace, {}); }

  void Add(const std::string& entry) { Trace += (Trace.empty() ? "" : " ") + entry; }

  std::string Trace;
  /// Lets a test act inside a callback.
  std::function<void(SceneComponent& probe, std::string_view moment)> Hook;
};

/// Notes each of its callbacks, and each step of its routine.
class Probe final : public SceneComponent {
 public:
  void Describe(Fields& fields) override { fields.Add("hasRoutine", hasRoutine_); }

 private:
  void OnCreated() override { Note("created"); }
  void OnEnabled() override { Note("enabled"); }
  void OnStart() override {
    Note("start");
    if (hasRoutine_) Start(Run());
  }
  void OnFixedStep() override { Note("fixed"); }
  void OnFrame() override { Note("frame"); }
  void OnLateFrame() override { Note("late"); }
  void OnDisabled() override { Note("disabled"); }
  void OnDestroyed() override { Note("destroyed"); }
  void OnParentChanged() override { Note("parent"); }
  void OnChildrenChanged() override { Note("children"); }

  Routine Run() {
    Note("first-step");
    co_await NextFixedStep();
    Note("after-fixed");
    Routine inner = RunInner();
    co_await inner;
    Note("end-of-frame");
  }
  Routine RunInner() {
    co_await NextFrame();
    Note("next-frame");
    co_await EndOfFrame();
  }

  void Note(std::string_view moment) {
    ProbeLog& log = ProbeLog::Current();
    log.Add(Owner().Name() + '.' + std::string(moment));
    if (log.Hook) log.Hook(*this, moment);
  }

  bool hasRoutine_ = false;
};

inline void RegisterProbe(AppOptions& options) { options.Classes.Register<Probe>(); }

}  // namespace game
