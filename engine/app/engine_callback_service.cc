/*
 * Links the current App's signals to events that services can listen to: enabling the component
 * subscribes it, disabling it unsubscribes it, and disposing it clears the listeners before
 * switching its object off.
 */
#include "engine/app/engine_callback_service.h"

#include "engine/app/app.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace game {

Ref<EngineCallbackService> EngineCallbackService::Create() {
  const Ref<SceneObject> object = SceneObject::Create("EngineCallbackService");
  // Otherwise the object would go with its scene while services still hold the component.
  object->KeepAcrossScenes();
  return object->AddComponent<EngineCallbackService>();
}

void EngineCallbackService::Dispose() {
  ApplicationFocusEvent.Clear();
  ApplicationPauseEvent.Clear();
  ApplicationQuitEvent.Clear();
  UpdateEvent.Clear();
  FixedUpdateEvent.Clear();
  // Its object lasts until the end of the frame, but must raise nothing more.
  Owner().SetActive(false);
  Owner().Destroy();
}

void EngineCallbackService::OnEnabled() {
  App& app = App::Current();
  // Subscribing under `this` lets OnDisabled remove the handlers without keeping a handle for
  // each.
  app.FocusChanged.Subscribe(this, [this](bool hasFocus) {
    Focus = hasFocus;
    ApplicationFocusEvent.Raise(hasFocus);
  });
  app.PauseChanged.Subscribe(this, [this](bool isPaused) { ApplicationPauseEvent.Raise(isPaused); });
  app.Quitting.Subscribe(this, [this] { ApplicationQuitEvent.Raise(); });
}

void EngineCallbackService::OnDisabled() {
  App& app = App::Current();
  app.FocusChanged.UnsubscribeAll(this);
  app.PauseChanged.UnsubscribeAll(this);
  app.Quitting.UnsubscribeAll(this);
}

}  // namespace game
