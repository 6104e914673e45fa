// For the list of components, and for tests that have components of their own.
#pragma once

#include <string>
#include <tuple>
#include <type_traits>

#include "simulation/component_interfaces.h"
#include "simulation/entities/component.h"
#include "simulation/entities/type_cache.h"

namespace game {

/// Makes the type known under "Game.Core." and the name.
void RegisterType(ComponentType* type, const std::string& name);

// The first is chosen for a pointer that converts to the interface, the second for all others. They are made once for
// each interface: thousands of pairs are tried, and one for each pair would take the compiler a while.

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

  // Where a base lies inside an object can be asked without an object: any place for one will do.
  alignas(Class) std::byte place[sizeof(Class)];
  auto* object = reinterpret_cast<Class*>(place);
  auto* component = reinterpret_cast<std::byte*>(static_cast<Component*>(object));
  std::apply([&](auto... interfaces) { (AddBase(interfaces, &type, component, object), ...); }, INTERFACES);
}

/// Makes a component class known: to the names in game data, and to look-ups by the class and by all its bases.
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
