#include "engine/animation/animation_event.h"

#include <fmt/format.h>

#include <algorithm>
#include <exception>
#include <utility>

#include "engine/assets/asset_reader.h"
#include "engine/assets/class_registry.h"
#include "engine/core/guard.h"
#include "engine/scene/scene_object.h"

namespace game {
namespace {

/// What the operations of that name take, each type once. Null stands for no argument.
std::vector<const ArgumentType*> FindArgumentTypes(const ClassRegistry& classes, const std::string& operationName) {
  std::vector<const ArgumentType*> types;
  for (const auto& [name, entry] : classes.All()) {
    const Fields::Operation* operation = entry.Class->GetFields().FindOperation(operationName);
    if (operation && std::ranges::count(types, operation->Argument) == 0) types.push_back(operation->Argument);
  }
  return types;
}

void CallForEvent(const AnimationEvent& event, SceneComponent* component) {
  const Fields::Operation* operation = component->Class().GetFields().FindOperation(event.Operation);
  if (!operation) return;
  if (!operation->Argument) return operation->Call(component, {});
  const auto argument = std::ranges::find(event.Arguments, operation->Argument, &AnimationEvent::Argument::Type);
  if (argument != event.Arguments.end()) operation->Call(component, argument->Value);
}

}  // namespace

void AnimationEvent::Fire(const SceneObject& object) const {
  // The list isn't copied first, because an army's footsteps would then allocate memory in every frame.
  const std::vector<SceneComponent*>& components = object.Components();
  for (size_t i = 0; i < components.size();) {
    SceneComponent* component = components[i];
    Guard(component, Operation, [&] { CallForEvent(*this, component); });
    // The call may have destroyed components, which moves the others up.
    const auto place = std::ranges::find(components, component);
    if (place != components.end()) i = static_cast<size_t>(place - components.begin()) + 1;
  }
}

void Codec<AnimationEvent>::Read(const YamlNode& node, AnimationEvent& event, AssetReader& reader) {
  const std::vector<YamlNode>& cells = node.AsList();
  if (cells.size() != 2 && cells.size() != 3) node.Fail("an event is [time, Operation] or [time, Operation, constant]");
  event = {cells[0].AsNumber<float>(), cells[1].AsText(), {}};
  if (event.Time < 0) node.Fail("the time of an event can't be negative");
  const std::vector<const ArgumentType*> types = FindArgumentTypes(reader.Classes(), event.Operation);
  if (types.empty()) node.Fail(fmt::format("no component has an operation '{}'", event.Operation));

  if (cells.size() == 2) {
    const ArgumentType* eventType = &ARGUMENT_TYPE<AnimationEvent>;
    if (std::ranges::count(types, eventType) > 0) {
      event.Arguments.push_back({eventType, event});
    } else if (std::ranges::count(types, nullptr) == 0) {
      node.Fail(fmt::format("'{}' needs a constant", event.Operation));
    }
    return;
  }
  std::exception_ptr mistake;
  for (const ArgumentType* type : types) {
    if (!type) continue;
    try {
      std::any value;
      type->Type->Read(cells[2], type->Open(value), reader);
      event.Arguments.push_back({type, std::move(value)});
    } catch (const SourceError&) {
      mistake = std::current_exception();  // another class may take this constant
    }
  }
  if (!event.Arguments.empty()) return;
  if (mistake) std::rethrow_exception(mistake);
  node.Fail(fmt::format("'{}' takes no constant", event.Operation));
}

void Codec<AnimationEvent>::VisitRefs(AnimationEvent& event, const RefVisitor& visit) {
  for (auto& [type, value] : event.Arguments) type->Type->VisitRefs(type->Open(value), visit);
}

}  // namespace game
