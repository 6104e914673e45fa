#pragma once

#include <optional>

#include "simulation/math/fixed_vectors.h"
#include "simulation/navigation/leaf_nodes.h"

namespace game {

class NavigationAgentComponent;
class PhysicsSystem;
struct NavigationWaypoint;

/// Walks until the target is in range and the line of fire is clear.
class MoveToTargetNode final : public LeafNode {
 public:
  /// While the target is in range, the line of fire is tested once in `canHitCheckInterval` frames.
  MoveToTargetNode(const char* name, Entity* self, const BrainData* data, Fixed targetReachedDistance,
                   int32_t canHitCheckInterval, Recorder* recorder, const PhysicsSystem* physics);

  /// The point that the unit last walked towards.
  const Fixed2& WalkTarget() const { return walkTarget_; }

 private:
  NodeResult DoExecute() override;
  void DoInterrupt() override { lastPosition_.reset(); }

  /// The target's position, or else the nearest point that the unit can reach.
  Fixed2 ChooseWalkTarget(const Entity* target) const;
  bool HasReached(const Entity* target);
  /// Whether a wall blocks the straight path on the ground. Always false if the target is itself a blocker.
  bool IsNavigationObstructed(const Entity* target) const;
  /// Whether the line of fire is blocked.
  bool TestIsObstructed(const Entity* target) const;
  void Step(bool isNewTarget);
  void OnArrivedAtWaypoint(const NavigationWaypoint& waypoint);

  const BrainData* data_;
  Fixed targetReachedDistance_;
  int32_t canHitCheckInterval_;
  const PhysicsSystem* physics_;
  NavigationAgentComponent* agent_;

  const Entity* lastTarget_ = nullptr;
  int32_t callsInReach_ = 0;   // frames with lastTarget_ in range
  bool isObstructed_ = false;  // the last result of the line-of-fire test
  Fixed2 walkTarget_;
  std::optional<Fixed2> lastPosition_;  // unset before the first step of a walk
};

}  // namespace game
