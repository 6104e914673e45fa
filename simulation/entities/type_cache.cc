#include "simulation/entities/type_cache.h"

#include <deque>
#include <stdexcept>
#include <unordered_map>

#include "simulation/component_list.h"
#include "simulation/entities/any_utils.h"
#include "simulation/entities/component_registry.h"

namespace game {

namespace {

constexpr std::string_view CLASS_PREFIX = "Game.Core.";
constexpr std::string_view MESSAGE_PREFIX = "game.core.";

struct Types {
  std::deque<std::string> names;
  std::unordered_map<std::string_view, const ComponentType*> byName;
};

Types& AllTypes() {
  static Types types;
  return types;
}

template <class T>
void RegisterInterface(Interface<T> interface) {
  RegisterType(&component_type<T>, interface.name);
}

const ComponentType* Find(std::string_view name) {
  const auto& byName = AllTypes().byName;
  const auto found = byName.find(name);
  return found == byName.end() ? nullptr : found->second;
}

}  // namespace

void RegisterType(ComponentType* type, const std::string& name) {
  Types& types = AllTypes();
  if (type->id == 0) type->id = types.names.size() + 1;
  if (type->id >= ComponentType::MAX_TYPES) throw std::length_error("[TypeCache] Too many types: raise MAX_TYPES");
  type->name = types.names.emplace_back(std::string(CLASS_PREFIX) + name);
  types.byName[type->name] = type;
}

namespace TypeCache {

void RequireTypes() {
  static const bool areRegistered = [] {
    std::apply([](auto... interfaces) { (RegisterInterface(interfaces), ...); }, INTERFACES);
    RegisterEntityComponents();
    RegisterPhysicsComponents();
    RegisterMatchComponents();
    RegisterUnitComponents();
    RegisterCombatComponents();
    RegisterNavigationComponents();
    RegisterAbilityComponents();
    RegisterSiegeComponents();
    return true;
  }();
  static_cast<void>(areRegistered);
}

const ComponentType* Get(std::string_view name) {
  RequireTypes();
  return Find(name);
}

const ComponentType* GetPacked(const google::protobuf::Any& packed) {
  if (!AnyUtils::IsSet(packed)) return nullptr;
  RequireTypes();
  const std::string_view name = AnyUtils::GetTypeName(packed.type_url());
  if (name.starts_with(MESSAGE_PREFIX)) {
    const ComponentType* type = Find(std::string(CLASS_PREFIX).append(name.substr(MESSAGE_PREFIX.size())));
    if (type && type->IsStored()) return type;
  }
  AnyUtils::GetType(packed);  // throws if the message type is unknown
  return nullptr;
}

}  // namespace TypeCache

}  // namespace game
