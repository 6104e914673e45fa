// Components and entities for tests.
#pragma once

#include <google/protobuf/empty.pb.h>

#include <initializer_list>
#include <memory>
#include <string>

#include "schemas/factions.pb.h"
#include "schemas/units.pb.h"
#include "simulation/entities/component_registry.h"
#include "simulation/entities/entity.h"
#include "simulation/entities/type_cache.h"
#include "simulation/math/stored_fixed.h"

namespace game {

/// The base for test-only components. Register them with `RegisterTestComponent`.
template <class Class>
using TestComponent = ComponentOf<Class, google::protobuf::Empty>;

template <class Class>
void RegisterTestComponent() {
  TypeCache::RequireTypes();
  if (component_type<Class>.id == 0) RegisterComponent<Class>();
}

/// A list with one value for each level.
inline google::protobuf::RepeatedPtrField<core::SFixed> Levels(std::initializer_list<Fixed> values) {
  google::protobuf::RepeatedPtrField<core::SFixed> stored;
  for (const Fixed value : values) *stored.Add() = ToStored(value);
  return stored;
}

// Shorthands for simple components.

inline core::LevelComponent Level(int32_t level) {
  core::LevelComponent stored;
  stored.set_slevel(level);
  return stored;
}
inline core::InstanceComponent InstanceOf(const std::string& blueprint) {
  core::InstanceComponent stored;
  stored.set_sblueprint(blueprint);
  return stored;
}
inline core::FactionMemberComponent MemberOf(int32_t faction) {
  core::FactionMemberComponent stored;
  stored.set_useoverridefactionid(true);
  stored.set_overridefactionid(faction);
  return stored;
}

/// The stored form of an entity with these components.
template <class... Messages>
core::Entity StoredEntity(const std::string& id, const Messages&... components) {
  core::Entity stored;
  stored.set_uid(id);
  (AnyUtils::Set(stored.add_scomponents(), components), ...);
  return stored;
}

}  // namespace game
