// What a component tells the inspector of units about itself.
#pragma once

#include <string>
#include <variant>
#include <vector>

#include "simulation/math/fixed.h"

namespace game {

class Component;

/// What all kinds of stats have. The terms are keys of translated texts.
struct ComponentStatBase {
  std::string NameTerm;
  std::string DescriptionTerm;
  bool DisplayNextLevel = false;  // for the inspector to set
};

struct ComponentStatInt : ComponentStatBase {
  int32_t Value = 0;
  int32_t NextValue = 0;  // at the next level
  std::string ValueFormat;
  std::string ValueUnitFormat;  // the term of the unit, or empty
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

/// Stands for another component, such as an effect that the unit hands out; it describes itself at the owner's level.
struct ComponentStatComponent : ComponentStatBase {
  const Component* Value = nullptr;
  int32_t OwnerLevel = 0;
};

struct ComponentStatEntity : ComponentStatBase {
  std::string Value;  // the entity's id
};

using ComponentStat =
    std::variant<ComponentStatInt, ComponentStatFixed, ComponentStatText, ComponentStatComponent, ComponentStatEntity>;

/// For logs.
std::string ToString(const ComponentStat& stat);

struct ComponentDescription {
  std::vector<ComponentStat> ComponentStats;
};

class DescriptionWriter;

class IComponentDescription {
 public:
  /// Each bit asks for the stat that has this value in the component's enumeration `ComponentStats`; -1 asks for all.
  ComponentDescription GetDescription(int32_t unitLevel, int32_t statBitfield) const;

 private:
  /// Offers all stats in the order of their bits.
  virtual void Describe(DescriptionWriter* writer) const = 0;
};

}  // namespace game
