#pragma once

#include <vector>

#include "schemas/navigation.pb.h"
#include "simulation/entities/component_type.h"
#include "simulation/math/fixed.h"

namespace game {

class Entity;

/// A rule for which entities a unit may attack. Type names are resolved once, so that matching many candidates is fast.
class Target {
 public:
  explicit Target(const core::Target& stored);

  int32_t Priority() const { return priority_; }
  /// The squared distance within which a candidate must be.
  Fixed SqrRange() const { return sqrRange_; }

  /// Whether the candidate meets all requirements. `self` is the searching unit.
  bool Match(const Entity* candidate, const Entity* self) const;

 private:
  struct Requirement {
    const ComponentType* Type;  // null if the type name is unknown
    bool Invert;
    bool ExcludeAddedByMe;
  };
  static bool IsMet(const Requirement& requirement, const Entity* candidate, const Entity* self);

  std::vector<Requirement> requirements_;
  int32_t priority_;
  Fixed sqrRange_;
};

}  // namespace game
