// For the list of components, and for tests that have components of their own.
#pragma once

#include <string>

#include "simulation/component_interfaces.h"
#include "simulation/entities/component.h"

namespace game {

/// Makes the type known under "Game.Core." and the name.
void RegisterType(ComponentType* type, const std::string& name);

/// Makes a component class known: to the names in game data, and to look-ups by the class and by all its bases.
template <class Class>
void RegisterComponent() {
  ComponentType& type = component_type<Class>;
  RegisterType(&type, Class::StoredMessage::descriptor()->name());
  type.create = []() -> std::unique_ptr<Component> { return std::make_unique<Class>(); };
  type.bases.set(type.id);

  // Where a base lies inside an object can be asked without an object: any place for one will do.
  alignas(Class) std::byte place[sizeof(Class)];
  auto* object = reinterpret_cast<Class*>(place);
  const auto address = [](auto* base) { return reinterpret_cast<const std::byte*>(base); };
  ForEachInterface([&]<class Interface>(TypeTag<Interface>, const char*) {
    if constexpr (std::is_base_of_v<Interface, Class>) {
      const size_t id = component_type<Interface>.id;
      type.bases.set(id);
      type.offsets[id] =
          static_cast<int16_t>(address(static_cast<Interface*>(object)) - address(static_cast<Component*>(object)));
    }
  });
}

}  // namespace game
