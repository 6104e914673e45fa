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

/// What an entity can be asked for: a class of components, a base that several of them share, or an interface that some
/// of them have.
struct ComponentType {
  static constexpr size_t MAX_TYPES = 384;
  using Set = std::bitset<MAX_TYPES>;

  std::string_view name;  // as game data writes it: "Game.Core.HealthComponent"
  size_t id = 0;          // 0 until the type is registered

  // Of classes only.
  std::unique_ptr<Component> (*create)() = nullptr;
  Set bases;                                    // the class itself and all that it derives from
  std::array<int16_t, MAX_TYPES> offsets = {};  // from the component to each of them, in bytes

  bool Is(const ComponentType& type) const { return bases[type.id]; }
  /// Whether it is a class that has a stored message.
  bool IsStored() const { return create != nullptr; }
};

template <class T>
constinit inline ComponentType component_type{};

/// The component as one of its bases, which it must have.
template <class T>
T* ComponentCast(Component* component, const ComponentType& type) {
  if constexpr (std::is_base_of_v<Component, T>) {
    return static_cast<T*>(component);
  } else {
    // Interfaces don't derive from Component, so the compiler knows no way from one to the other.
    return reinterpret_cast<T*>(reinterpret_cast<std::byte*>(component) + type.offsets[component_type<T>.id]);
  }
}

}  // namespace game
