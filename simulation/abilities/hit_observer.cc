#include "simulation/abilities/hit_observer.h"

#include "simulation/entities/entity.h"

namespace game {

bool HitObserver::FollowHits(const Entity* entity) {
  if (isFollowing_) return false;
  isFollowing_ = true;
  for (IDamageDealer* dealer : entity->GetOwnComponents<IDamageDealer>()) {
    dealer->Impact.Add<&HitObserver::OnImpact>(this);
    damageDealers_.push_back(dealer);
  }
  return true;
}

void HitObserver::StopFollowingHits() {
  for (IDamageDealer* dealer : damageDealers_) dealer->Impact.Remove<&HitObserver::OnImpact>(this);
  damageDealers_.clear();
}

}  // namespace game
