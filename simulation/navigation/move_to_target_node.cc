#include "simulation/navigation/move_to_target_node.h"

#include "simulation/combat/trajectory_utils.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"
#include "simulation/navigation/navigation_agent_component.h"

namespace game {

namespace {

const std::string MOVEMENT_ANIMATION = "move";
constexpr Fixed ARRIVED_THRESHOLD = Fixed(3) / 2;
constexpr Fixed ROTATION_SPEED = Fixed::Half;

}  // namespace

MoveToTargetNode::MoveToTargetNode(const char* name, Entity* self, const BrainData* data, Fixed targetReachedDistance,
                                   int32_t canHitCheckInterval, Recorder* recorder, const PhysicsSystem* physics)
    : LeafNode(name, self, recorder),
      data_(data),
      targetReachedDistance_(targetReachedDistance),
      canHitCheckInterval_(canHitCheckInterval),
      physics_(physics),
      agent_(self->TryGetComponent<NavigationAgentComponent>()) {
  if (agent_) agent_->ArrivedAtWaypoint.Add<&MoveToTargetNode::OnArrivedAtWaypoint>(this);
}

NodeResult MoveToTargetNode::DoExecute() {
  if (IsJumping(self_)) return NodeResult::Running;

  const Entity* target = data_->Target;
  const bool isNewTarget = target != lastTarget_;
  if (isNewTarget) callsInReach_ = 0;
  lastTarget_ = target;
  if (!target || !agent_ || !agent_->IsPositionValid()) return NodeResult::Failure;
  if (HasReached(target)) return NodeResult::Success;

  walkTarget_ = ChooseWalkTarget(target);
  if ((walkTarget_ - GetPosition(self_).XZ()).Magnitude() <= GetFlockRadius(self_)) {
    // From the foot of a tower, its turret can't be hit. But the shots hit the tower, and the turret falls with it.
    const bool canHitMount = IsMounted(target) && agent_->GetDistance(target) <= targetReachedDistance_;
    return canHitMount ? NodeResult::Success : NodeResult::Failure;
  }

  recorder_->Record(recorder_->CurrentTime(), [this] { PlayAnimation(self_, MOVEMENT_ANIMATION); });
  recorder_->Record(recorder_->FrameEndTime(), [this, isNewTarget] { Step(isNewTarget); });
  return NodeResult::Running;
}

Fixed2 MoveToTargetNode::ChooseWalkTarget(const Entity* target) const {
  const Fixed2 position = GetPosition(target).XZ();
  if (IsNavigationObstructed(target) && agent_->CanReach(position)) return position;
  // Nobody can walk to a turret on a tower behind a wall, but archers can come near enough to shoot at it.
  return agent_->GetWalkTarget(target);
}

bool MoveToTargetNode::HasReached(const Entity* target) {
  const Fixed distance = agent_->GetDistance(target);
  const Fixed radius = GetFlockRadius(self_);
  if (distance <= ARRIVED_THRESHOLD + radius && !IsNavigationObstructed(target)) return true;
  if (distance > targetReachedDistance_ + radius) {
    isObstructed_ = true;
  } else if (callsInReach_++ % canHitCheckInterval_ == 0) {
    isObstructed_ = TestIsObstructed(target);
  }
  return !isObstructed_;
}

bool MoveToTargetNode::IsNavigationObstructed(const Entity* target) const {
  return !IsNavigationBlocker(target) && agent_->IsObstructed(GetPosition(target).XZ());
}

bool MoveToTargetNode::TestIsObstructed(const Entity* target) const {
  if (const auto* spawner = self_->TryGetComponent<IProjectileSpawner>()) {
    return !ProjectileSpawnerUtils::CanHit(*spawner, target, *physics_);
  }
  const PhysicsSystem::Hit hit =
      physics_->Raycast(ColliderGroups::ID::Obstacles, GetAimTarget(self_), GetAimTarget(target));
  return hit && hit.collider->Owner() != target;
}

void MoveToTargetNode::Step(bool isNewTarget) {
  agent_->MoveTowards(walkTarget_, ScaledFrameDuration(), isNewTarget);
  const Fixed2 position = GetPosition(self_).XZ();
  if (lastPosition_) {
    const Fixed2 way = position - *lastPosition_;
    const Fixed3 rotation(0, Fixed2::SignedAngle(Fixed2::Up, way), 0);
    SetRotation(self_, Fixed3::LerpAngle(GetRotation(self_), rotation, way.SqrMagnitude() * ROTATION_SPEED));
  }
  lastPosition_ = position;
}

void MoveToTargetNode::OnArrivedAtWaypoint(const NavigationWaypoint& waypoint) {
  if (waypoint.WayPointType == WaypointType::Jump) Jump(self_, waypoint.JumpTarget);
}

}  // namespace game
