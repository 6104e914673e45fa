#pragma once

#include <vector>

#include "simulation/combat/capabilities.h"

namespace game {

class Entity;

/// Is told about the hits of an entity: of all damage dealers that the entity has when the observer begins to follow
/// them, but not of later ones.
class HitObserver {
 protected:
  /// Only the first call does something; the others return false.
  bool FollowHits(const Entity* entity);
  void StopFollowingHits();

  virtual void OnImpact(IDamageDealer* source, const ImpactData& data) = 0;

 private:
  std::vector<IDamageDealer*> damageDealers_;
  bool isFollowing_ = false;
};

}  // namespace game
