#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/core/routine.h"
#include "engine/core/routine_scheduler.h"
#include "engine/scene/scene_member.h"

namespace game {

/// A piece of behaviour or data on a scene object. The engine calls the `On...` functions that it overrides. An
/// exception from one of them is logged with the object's path, and the client goes on.
class SceneComponent : public SceneMember {
 public:
  bool IsEnabled() const { return isEnabled_; }
  void SetEnabled(bool isEnabled);
  /// True from the start of `OnEnabled` to the start of `OnDisabled`.
  bool IsActiveAndEnabled() const { return isRunning_; }

  /// Runs the routine's first step, and the others when its waits are over. It stops when this component is destroyed
  /// or its object is deactivated, but not when the component is disabled. An exception is logged and ends the routine.
  /// On an inactive object, this only logs an error.
  RoutineHandle Start(Routine routine);
  /// Calls the action after a delay in game time. It is a routine, and stops like one.
  RoutineHandle CallLater(double delay, std::function<void()> action);
  void StopAllRoutines();

  /// An animation writes fields without their setters, and then calls this, also on inactive objects. A component whose
  /// setters do more than store a value has to do the same here.
  virtual void OnFieldsAnimated() {}

  void DestroyImmediate() final;
  std::string DebugName() const override;

 protected:
  /// Calls the method now, and then whenever one of the signals is raised. What they carry is left out.
  ///
  ///     Follow<&MainMenu::ShowArena>(leagues.CurrentArenaChanged);
  template <auto Method, class... Signals>
  void Follow(Signals&... signals) {
    const auto update = [this](const auto&...) { Call(Method); };
    (signals.Subscribe(this, update), ...);
    update();
  }

 private:
  friend class App;
  friend class RectTransform;
  friend class SceneGraph;
  friend class SceneObject;

  /// The callbacks that come again and again. Each is a bit of the masks below.
  enum Tick : uint8_t { FIXED_STEP, FRAME, LATE_FRAME, TICK_COUNT };
  enum class Phase : uint8_t { New, Creating, Created, Started };

  /// Once, when its object is active for the first time, even if the component is disabled. For a copy of a template
  /// that is inside `Instantiate`, with all fields and the parent set.
  virtual void OnCreated() {}
  /// Whenever it becomes enabled on an active object.
  virtual void OnEnabled() {}
  /// Once, before its first fixed step or frame, and after the code that made it has returned to the engine.
  virtual void OnStart() {}
  // Most components don't override these three. The default takes the component off the list, so that it costs nothing.
  virtual void OnFixedStep() { IgnoreTick(FIXED_STEP); }
  virtual void OnFrame() { IgnoreTick(FRAME); }
  /// After routines and animations, before drawing.
  virtual void OnLateFrame() { IgnoreTick(LATE_FRAME); }
  /// Whenever it stops being enabled on an active object, also before it is destroyed.
  virtual void OnDisabled() {}
  /// Once, if it was created. References to it and to the objects that are destroyed with it still work.
  virtual void OnDestroyed() {}
  /// After its object, or one above it, got another parent. Only if it was created.
  virtual void OnParentChanged() {}
  /// After its object gained or lost a child, or their order changed. Only if it was created.
  virtual void OnChildrenChanged() {}
  /// After the rectangle of its object's `RectTransform` got another size or pivot. Only if it was created.
  virtual void OnRectChanged() {}

  void DescribeBuiltIn(Fields& fields) final;

  template <class Component>
  void Call(void (Component::*method)()) {
    (static_cast<Component*>(this)->*method)();
  }

  /// Makes the calls that are due after its own flag or its object's activity changed. Callbacks may change both again
  /// at any point, so this compares states instead of being told what changed.
  void Refresh();
  /// Makes its last calls, unless it has had them.
  void Finish();
  /// Calls one of the callbacks, if the component was created and isn't being destroyed.
  void Notify(void (SceneComponent::*callback)(), std::string_view name);
  void IgnoreTick(Tick tick) { wantedTicks_ &= static_cast<uint8_t>(~(1 << tick)); }

  std::vector<RoutineHandle> routines_;
  Phase phase_ = Phase::New;
  bool isEnabled_ = true;
  bool isRunning_ = false;
  bool isFinished_ = false;  // it is being destroyed, or was
  uint8_t wantedTicks_ = (1 << TICK_COUNT) - 1;
  uint8_t listedTicks_ = 0;  // the lists of the scene graph that hold it
};

}  // namespace game
