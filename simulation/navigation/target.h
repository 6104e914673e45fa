#pragma once

#include <vector>

#include "schemas/navigation.pb.h"
#include "simulation/entities/component_type.h"
#include "simulation/math/fixed.h"

namespace game {

class Entity;

/// Whom a unit may attack, ready for many candidates: the stored names are looked up.
class Target {
 public:
  explicit Target(const core::Target& stored);

  int32_t Priority() const { return priority_; }
  /// The square of the distance within which the candidate has to be.
  Fixed SqrRange() const { return sqrRange_; }

  /// Whether the candidate meets all requirements. `self` is the unit that looks for one.
  bool Match(const Entity* candidate, const Entity* self) const;

 private:
  struct Requirement {
    const ComponentType* Type;  // none if the name is unknown
    bool Invert;
    bool ExcludeAddedByMe;
  };
  static bool IsMet(const Requirement& requirement, const Entity* candidate, const Entity* self);

  std::vector<Requirement> requirements_;
  int32_t priority_;
  Fixed sqrRange_;
};

}  // namespace game
