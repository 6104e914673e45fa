/*
 * Turns component stats into log text and derives the localisation term for a component's name.
 * Descriptions are collected by a writer that is handed to the component's own `Describe`. For
 * logs, each kind of stat supplies its own value text, which is appended to the shared terms.
 */
#include "simulation/entities/component_description.h"

#include <fmt/format.h>

#include "simulation/entities/any_utils.h"
#include "simulation/entities/component.h"
#include "simulation/entities/description_writer.h"

namespace game {

namespace {

std::string ToText(Fixed value, const std::string& format) {
  return format.empty() ? value.ToString() : value.ToString(format);
}

// Goes through the packed form because that is reachable without knowing the concrete class. A
// component that has no stored form throws here.
std::string ToText(const Component* component) {
  if (!component) return "";
  google::protobuf::Any packed;
  component->PackInto(&packed);
  return ProtoUtils::ToJson(*AnyUtils::Get(packed));
}

// Serves both number kinds: integers convert to Fixed on the way into `ToText`.
template <class Number>
std::string NumbersToText(const Number& stat) {
  return fmt::format("Value: {0}, NextValue: {1}", ToText(stat.Value, stat.ValueFormat),
                     ToText(stat.NextValue, stat.ValueFormat));
}

std::string ValueToText(const ComponentStatInt& stat) { return NumbersToText(stat); }
std::string ValueToText(const ComponentStatFixed& stat) { return NumbersToText(stat); }
std::string ValueToText(const ComponentStatText& stat) { return fmt::format("Value: {0}", stat.Value); }
std::string ValueToText(const ComponentStatEntity& stat) { return fmt::format("Value: {0}", stat.Value); }
std::string ValueToText(const ComponentStatComponent& stat) {
  return fmt::format("Value: {0}, OwnerLevel: {1}", ToText(stat.Value.get()), ToText(stat.OwnerLevel, "N0"));
}

}  // namespace

ComponentDescription IComponentDescription::GetDescription(int32_t unitLevel, int32_t statBitfield) const {
  DescriptionWriter writer(unitLevel, statBitfield);
  Describe(&writer);
  return writer.Description();
}

std::string GetNameTerm(const Component& component) {
  std::string name(component.Type().name);
  // Keeps what follows the last dot: "a.b.Name" becomes "Name". Without a dot, npos + 1 wraps to 0
  // and nothing is erased.
  name.erase(0, name.rfind('.') + 1);
  for (char& letter : name) {
    if ('A' <= letter && letter <= 'Z') letter += 'a' - 'A';
  }
  return "Components/" + name;
}

std::string ToString(const ComponentStat& stat) {
  // Overload resolution picks the `ValueToText` for the held type, so a new alternative in the
  // variant needs its own overload to compile.
  return std::visit(
      [](const auto& each) {
        return fmt::format("NameTerm: {0}, DescriptionTerm: {1}, {2}", each.NameTerm, each.DescriptionTerm,
                           ValueToText(each));
      },
      stat);
}

}  // namespace game
