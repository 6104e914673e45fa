#pragma once

#include <vector>

#include "simulation/combat/capabilities.h"

namespace game {

class Entity;

/// Calls OnImpact for an entity's hits. It subscribes to the damage dealers that the entity has when FollowHits is
/// called, but not to any added later.
class HitObserver {
 protected:
  /// Subscribes and returns true on the first call. Later calls do nothing and return false.
  bool FollowHits(const Entity* entity);
  void StopFollowingHits();

  virtual void OnImpact(IDamageDealer* source, const ImpactData& data) = 0;

 private:
  std::vector<IDamageDealer*> damageDealers_;
  bool isFollowing_ = false;
};

}  // namespace game
