// Used by the component_list.cc files, and by tests that define their own components.
#pragma once

#include <string>
#include <tuple>
#include <type_traits>

#include "simulation/component_interfaces.h"
#include "simulation/entities/component.h"
#include "simulation/entities/type_cache.h"

namespace game {

/// Registers the type under the name "Game.Core.<name>".
void RegisterType(ComponentType* type, const std::string& name);

// Overload resolution picks the first function if the pointer converts to the interface, and the second otherwise. They
// are templates on the interface only: instantiating one for each of the thousands of class and interface pairs would
// slow down the build.

template <class T>
void AddBase(Interface<T>, ComponentType* type, std::byte* object, std::type_identity_t<T>* base) {
  const size_t id = component_type<T>.id;
  type->bases.set(id);
  type->offsets[id] = static_cast<int16_t>(reinterpret_cast<std::byte*>(base) - object);
}
template <class T>
void AddBase(Interface<T>, ComponentType*, std::byte*, const void*) {}

/// What stored and unstored components share: the name, and look-ups by the class and its bases.
template <class Class>
void RegisterClass(const std::string& name) {
  ComponentType& type = component_type<Class>;
  RegisterType(&type, name);
  type.bases.set(type.id);

  // Computing the offset of a base class needs no constructed object, only suitably aligned storage.
  alignas(Class) std::byte place[sizeof(Class)];
  auto* object = reinterpret_cast<Class*>(place);
  auto* component = reinterpret_cast<std::byte*>(static_cast<Component*>(object));
  std::apply([&](auto... interfaces) { (AddBase(interfaces, &type, component, object), ...); }, INTERFACES);
}

/// Registers a component class, so that game data can name it and entities can look it up by its class or any base.
template <class Class>
void RegisterComponent() {
  RegisterClass<Class>(Class::StoredMessage::descriptor()->name());
  component_type<Class>.create = []() -> std::unique_ptr<Component> { return std::make_unique<Class>(); };
}

/// Registers an UnstoredComponent from outside the simulation. Not thread-safe: call it at start-up, before any match
/// runs. A second call does nothing.
template <class Class>
void RegisterUnstoredComponent(const std::string& name) {
  TypeCache::RequireTypes();
  if (component_type<Class>.id == 0) RegisterClass<Class>(name);
}

}  // namespace game
