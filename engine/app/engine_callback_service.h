#pragma once

#include "engine/app/services.h"
#include "engine/core/signal.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Passes the engine's frames and application events on to services, which are no components. It lives across scenes
/// until the services are reset, so they can also start routines on it. A handler that throws ends that raise.
class EngineCallbackService final : public SceneComponent, public IDisposable {
 public:
  static Ref<EngineCallbackService> Create();

  /// Ends all subscriptions, and destroys its object.
  void Dispose() override;

  Signal<bool> ApplicationFocusEvent;
  Signal<bool> ApplicationPauseEvent;
  Signal<> ApplicationQuitEvent;
  Signal<> UpdateEvent;
  Signal<> FixedUpdateEvent;
  /// The last focus that the engine reported. It changes before `ApplicationFocusEvent` is raised.
  bool Focus = true;

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFixedStep() override { FixedUpdateEvent.Raise(); }
  void OnFrame() override { UpdateEvent.Raise(); }
};

}  // namespace game
