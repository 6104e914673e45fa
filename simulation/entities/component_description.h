// The stats that a component shows in the unit inspector.
#pragma once

#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "simulation/math/fixed.h"

namespace game {

class Component;

/// The fields common to all kinds of stats. A term is a localisation key.
struct ComponentStatBase {
  std::string NameTerm;
  std::string DescriptionTerm;
  bool DisplayNextLevel = false;  // set by the inspector
};

struct ComponentStatInt : ComponentStatBase {
  int32_t Value = 0;
  int32_t NextValue = 0;  // at the next level
  std::string ValueFormat;
  std::string ValueUnitFormat;  // the term for the unit of measurement, or empty
};

struct ComponentStatFixed : ComponentStatBase {
  Fixed Value;
  Fixed NextValue;
  std::string ValueFormat;
  std::string ValueUnitFormat;
};

struct ComponentStatText : ComponentStatBase {
  std::string Value;
};

/// Refers to another component, such as an effect that the unit applies, to be described at the owner's level.
struct ComponentStatComponent : ComponentStatBase {
  std::shared_ptr<const Component> Value;
  int32_t OwnerLevel = 0;
};

/// Refers to another blueprint. With a name term, the row shows what that blueprint is called. Without one, there is no
/// such row: the inspector lists the blueprint's own stats there.
struct ComponentStatEntity : ComponentStatBase {
  std::string Value;  // the entity's id
};

using ComponentStat =
    std::variant<ComponentStatInt, ComponentStatFixed, ComponentStatText, ComponentStatComponent, ComponentStatEntity>;

/// What the component is called, such as "Components/burningcomponent".
std::string GetNameTerm(const Component& component);

/// For logs.
std::string ToString(const ComponentStat& stat);

struct ComponentDescription {
  std::vector<ComponentStat> ComponentStats;
};

class DescriptionWriter;

class IComponentDescription {
 public:
  /// `statBitfield` selects stats by their values in the component's `ComponentStats` enum; -1 selects all. The game
  /// always asks for all, so a new component needs no such enum, and can add each of its stats with the value 1.
  ComponentDescription GetDescription(int32_t unitLevel, int32_t statBitfield) const;

 private:
  /// Adds all stats in the order of their bits. The writer drops those that weren't requested.
  virtual void Describe(DescriptionWriter* writer) const = 0;
};

}  // namespace game
