#pragma once

#include <optional>

#include "simulation/math/fixed_vectors.h"
#include "simulation/navigation/leaf_nodes.h"

namespace game {

class NavigationAgentComponent;
class PhysicsSystem;
struct NavigationWaypoint;

/// Walks until the unit is near enough to its target and has a free line of fire.
class MoveToTargetNode final : public LeafNode {
 public:
  /// In reach of the target, the line of fire is tested in one frame out of so many.
  MoveToTargetNode(const char* name, Entity* self, const BrainData* data, Fixed targetReachedDistance,
                   int32_t canHitCheckInterval, Recorder* recorder, const PhysicsSystem* physics);

  /// The point to which the unit walked last.
  const Fixed2& WalkTarget() const { return walkTarget_; }

 private:
  NodeResult DoExecute() override;
  void DoInterrupt() override { lastPosition_.reset(); }

  bool HasReached(const Entity* target);
  /// The way on the ground. A wall isn't in its own way.
  bool IsNavigationObstructed(const Entity* target) const;
  /// The line of fire.
  bool TestIsObstructed(const Entity* target) const;
  void Step(bool isNewTarget);
  void OnArrivedAtWaypoint(const NavigationWaypoint& waypoint);

  const BrainData* data_;
  Fixed targetReachedDistance_;
  int32_t canHitCheckInterval_;
  const PhysicsSystem* physics_;
  NavigationAgentComponent* agent_;

  const Entity* lastTarget_ = nullptr;
  int32_t callsInReach_ = 0;   // of that target
  bool isObstructed_ = false;  // the line of fire, when it was tested last
  Fixed2 walkTarget_;
  std::optional<Fixed2> lastPosition_;  // none before the first step of a walk
};

}  // namespace game
