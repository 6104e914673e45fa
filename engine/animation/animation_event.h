#pragma once

#include <any>
#include <string>
#include <vector>

#include "engine/assets/fields.h"

namespace game {

class SceneObject;

/// A moment of a clip at which an operation is called by name. An operation whose parameter is an `AnimationEvent` gets
/// the event itself.
struct AnimationEvent {
  struct Argument {
    const ArgumentType* Type;
    std::any Value;
  };

  /// Calls the operation on each of the object's components that has it, enabled or not. Exceptions are logged.
  void Fire(const SceneObject& object) const;

  float Time = 0;
  std::string Operation;
  /// The constant, once for each type that an operation of this name takes.
  std::vector<Argument> Arguments;
};

/// `[time, Operation]` or `[time, Operation, constant]`. Some registered component must have such an operation.
template <>
struct Codec<AnimationEvent> {
  static void Read(const YamlNode& node, AnimationEvent& event, AssetReader& reader);
  static void VisitRefs(AnimationEvent& event, const RefVisitor& visit);
};

}  // namespace game
