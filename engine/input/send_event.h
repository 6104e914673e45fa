// Sends events to the components that implement an interface: those of event_handlers.h, or one of the game's own.
//
//     SendEventUpwards(&Owner(), &ICardHandler::OnCardPicked, event);
//
// Only active and enabled components count. An exception from a handler is logged, and a handler may destroy anything.
#pragma once

#include <array>
#include <cstddef>
#include <memory_resource>
#include <type_traits>
#include <vector>

#include "engine/core/guard.h"
#include "engine/scene/caster.h"
#include "engine/scene/scene_object.h"

namespace game {

/// Null unless the component is such a handler, and active and enabled.
template <class Handler>
Handler* AsHandler(SceneComponent* component) {
  return component->IsActiveAndEnabled() ? static_cast<Handler*>(Caster::To<Handler>().Cast(component)) : nullptr;
}

/// The nearest object with one of these handlers, from `object` upwards. Either may be null.
template <class... Handlers>
SceneObject* FindEventReceiver(SceneObject* object) {
  for (; object; object = object->Parent()) {
    for (SceneComponent* component : object->Components()) {
      if ((AsHandler<Handlers>(component) || ...)) return object;
    }
  }
  return nullptr;
}

/// Calls all handlers on one object, which may be null.
template <class Handler, class Data>
void SendEvent(SceneObject* object, void (Handler::*method)(Data&), std::type_identity_t<Data>& event) {
  if (!object) return;
  // A copy, because handlers may add and remove components. It is on the stack unless there are very many.
  std::array<std::byte, 256> memory;
  std::pmr::monotonic_buffer_resource stack(memory.data(), memory.size());
  const std::pmr::vector<SceneComponent*> components(object->Components().begin(), object->Components().end(), &stack);
  for (SceneComponent* component : components) {
    Handler* handler = AsHandler<Handler>(component);
    if (handler) Guard(component, "handling an event", [&] { (handler->*method)(event); });
  }
}

/// Calls all handlers on the nearest object that has one, from `object` upwards. Returns whether there was one.
template <class Handler, class Data>
bool SendEventUpwards(SceneObject* object, void (Handler::*method)(Data&), std::type_identity_t<Data>& event) {
  SceneObject* receiver = FindEventReceiver<Handler>(object);
  SendEvent(receiver, method, event);
  return receiver != nullptr;
}

}  // namespace game
