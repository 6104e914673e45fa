#pragma once

#include <vector>

#include "simulation/entities/entity_set.h"
#include "simulation/physics/transform_component.h"

namespace game {

/// An entity that may become a target, with what a search reads of all of them.
struct TargetCandidate {
  Entity* Unit;
  const TransformComponent* Transform;  // null if it has none
  bool IsTaunt;

  Fixed3 Position() const { return Transform ? Transform->Position() : Fixed3::Zero; }
};

/// The targetable members of an entity set, in its order. A search goes through all of them but looks closely at only a
/// few, so what it reads of each lies side by side here.
class TargetCandidates {
 public:
  explicit TargetCandidates(IReadOnlyEntitySet* set);
  TargetCandidates(const TargetCandidates&) = delete;
  TargetCandidates& operator=(const TargetCandidates&) = delete;

  /// Valid until the set or the components of a member change.
  const std::vector<TargetCandidate>& Get();

  /// Replaces `candidates` with those of a set that is rarely searched.
  static void List(const IReadOnlyEntitySet& set, std::vector<TargetCandidate>* candidates);

 private:
  void OnMembersChanged(IReadOnlyEntitySet*, Entity*) { isOutdated_ = true; }
  void OnComponentsChanged(Entity*, Component*) { isOutdated_ = true; }

  const IReadOnlyEntitySet* set_;
  std::vector<TargetCandidate> candidates_;
  bool isOutdated_ = true;
};

}  // namespace game
