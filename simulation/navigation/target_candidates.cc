#include "simulation/navigation/target_candidates.h"

#include "simulation/entities/entity_extensions.h"

namespace game {

TargetCandidates::TargetCandidates(IReadOnlyEntitySet* set) : set_(set) {
  set->EntityAdded.Add<&TargetCandidates::OnMembersChanged>(this);
  set->EntityRemoved.Add<&TargetCandidates::OnMembersChanged>(this);
  set->ComponentAdded.Add<&TargetCandidates::OnComponentsChanged>(this);
  set->ComponentRemoved.Add<&TargetCandidates::OnComponentsChanged>(this);
}

const std::vector<TargetCandidate>& TargetCandidates::Get() {
  if (isOutdated_) List(*set_, &candidates_);
  isOutdated_ = false;
  return candidates_;
}

void TargetCandidates::List(const IReadOnlyEntitySet& set, std::vector<TargetCandidate>* candidates) {
  candidates->clear();
  for (Entity* entity : set) {
    if (!IsTargetable(entity)) continue;
    candidates->push_back({entity, entity->TryGetComponent<TransformComponent>(), IsTaunt(entity)});
  }
}

}  // namespace game
