// Searches of one object that allocate nothing, and find only components that are active and enabled.
#pragma once

#include "engine/scene/scene_object.h"

namespace game {

/// The visitor gets the interface and the component. It may change the object's components.
template <class Interface, class Visitor>
void ForEachEnabled(const SceneObject& object, const Visitor& visit) {
  for (size_t i = 1; i < object.Components().size(); ++i) {
    SceneComponent* component = object.Components()[i];
    void* found = component->IsActiveAndEnabled() ? Caster::To<Interface>().Cast(component) : nullptr;
    if (found) visit(*static_cast<Interface*>(found), component);
  }
}

/// The first one, or null.
template <class Interface>
Interface* FindEnabled(const SceneObject& object) {
  Interface* first = nullptr;
  ForEachEnabled<Interface>(object, [&](Interface& found, auto) { first = first ? first : &found; });
  return first;
}

}  // namespace game
