#pragma once

#include <array>
#include <bitset>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <string_view>
#include <type_traits>

namespace game {

class Component;

/// Runtime type information for anything that can be looked up on an entity: a component class, a base class or an
/// interface.
struct ComponentType {
  static constexpr size_t MAX_TYPES = 384;
  using Set = std::bitset<MAX_TYPES>;

  std::string_view name;  // as written in game data: "Game.Core.HealthComponent"
  size_t id = 0;          // 0 until the type is registered

  // Set only for concrete component classes.
  std::unique_ptr<Component> (*create)() = nullptr;
  Set bases;                                    // the class itself and all its bases
  std::array<int16_t, MAX_TYPES> offsets = {};  // from the Component base to each of these, in bytes

  bool Is(const ComponentType& type) const { return bases[type.id]; }
  /// Whether it is a class that has a stored message.
  bool IsStored() const { return create != nullptr; }
};

template <class T>
constinit inline ComponentType component_type{};

/// Unchecked cast: the component must be a T.
template <class T>
T* ComponentCast(Component* component, const ComponentType& type) {
  if constexpr (std::is_base_of_v<Component, T>) {
    return static_cast<T*>(component);
  } else {
    // Interfaces don't derive from Component, so static_cast can't be used.
    return reinterpret_cast<T*>(reinterpret_cast<std::byte*>(component) + type.offsets[component_type<T>.id]);
  }
}

}  // namespace game
