#include "simulation/navigation/navigation_agent_component.h"

#include <algorithm>
#include <stdexcept>

#include "simulation/entities/description_writer.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"
#include "simulation/navigation/flock_member_component.h"
#include "simulation/navigation/target_finder_components.h"
#include "simulation/physics/transform_component.h"
#include "simulation/units/mount_component.h"

namespace game {

namespace {

constexpr int32_t UPDATE_INTERVAL = 8;  // steps between path searches
constexpr size_t MAX_LOOK_AHEAD = 5;    // waypoints
constexpr Fixed MAX_JUMP_OFFSET = 1;    // from the waypoint

/// The entity to walk to: the target's mount if it is a rider, otherwise the target itself.
const Entity* GetCarrier(const Entity* target) {
  const auto* rider = target->TryGetComponent<MountedComponent>();
  return rider && rider->Mount ? GetCarrier(rider->Mount->Owner()) : target;
}

}  // namespace

void NavigationAgentComponent::RegisterNavigationSystem(NavigationSystem* navigation) {
  navigation_ = navigation;
  transform_ = Owner()->TryGetOwnComponent<TransformComponent>();
}

Fixed2 NavigationAgentComponent::Position() const {
  return (transform_ ? transform_->Position() : GetPosition(Owner())).XZ();
}

NavigationLayer NavigationAgentComponent::Layer() const {
  const bool destroysWalls = Owner()->HasComponent<WallDestroyMeleeUnitTargetFinderComponent>();
  if (CanJump(Owner())) return destroysWalls ? NavigationLayer::DestructableAndJumpable : NavigationLayer::Jumpable;
  return destroysWalls ? NavigationLayer::Destructable : NavigationLayer::Normal;
}

void NavigationAgentComponent::Update() {
  if (isSnapped_ && IsPositionValid()) return;
  Recorder()->Record(Recorder()->FrameEndTime(),
                     [this] { SetPosition(Owner(), navigation_->ClosestUnblockedPoint(Position()).X0Y()); });
  isSnapped_ = true;
}

void NavigationAgentComponent::MoveTowards(const Fixed2& position, Fixed deltaTime, bool forceNewPath) {
  if (HasPath()) ++frame_;
  if (!HasPath() || offset_ < 2 || frame_ % UPDATE_INTERVAL == 0 || forceNewPath) FindPath(position);
  if (HasPath()) MoveOnPath(position, deltaTime);
}

void NavigationAgentComponent::FindPath(const Fixed2& target) {
  navigation_->GetPath(Position(), target, &path_, Layer());
  offset_ = 0;
  LookAhead();
}

void NavigationAgentComponent::MoveOnPath(const Fixed2& target, Fixed deltaTime) {
  if (IsObstructed(target)) {
    LookAhead();
    walkTarget_ = path_[offset_];
  } else {
    walkTarget_ = NavigationWaypoint::CreateMove(target);
  }
  Fixed2 position = Position();
  const bool hasArrived = Fixed2::MoveTowards(&position, walkTarget_.Position, Speed() * deltaTime);
  SetPosition(Owner(), position.X0Y());
  // Others who want to jump from there push the unit away. So near is enough when it doesn't get nearer any more.
  const auto distanceFrom = [this](const Fixed2& place) { return (walkTarget_.Position - place).Magnitude(); };
  const bool canJump = walkTarget_.WayPointType == WaypointType::Jump && distanceFrom(position) <= MAX_JUMP_OFFSET &&
                       distanceFrom(position) >= distanceFrom(lastStep_);
  lastStep_ = position;
  if (hasArrived || canJump) ArrivedAtWaypoint.Raise(walkTarget_);
}

void NavigationAgentComponent::LookAhead() {
  const size_t end = std::min(path_.size(), offset_ + MAX_LOOK_AHEAD);
  for (size_t i = end; i-- > offset_;) {
    if (!IsObstructed(path_[i].Position)) {
      offset_ = i;
      return;
    }
  }
}

bool NavigationAgentComponent::IsPositionValid() const { return !navigation_->IsBlocked(Position()); }

bool NavigationAgentComponent::IsObstructed(const Fixed2& to) const { return IsObstructed(Position(), to); }

bool NavigationAgentComponent::IsObstructed(const Fixed2& from, const Fixed2& to) const {
  return navigation_->Raycast(from, to).isHit;
}

bool NavigationAgentComponent::CanReach(const Fixed2& point) const {
  return navigation_->CanReach(Position(), point, Layer());
}

bool NavigationAgentComponent::CanReach(const Entity* target) const {
  if (!IsPositionValid()) return false;
  target = GetCarrier(target);
  const auto* blocker = target->TryGetComponent<INavigationBlocker>();
  return blocker ? navigation_->CanReach(Position(), blocker, Layer()) : CanReach(GetPosition(target).XZ());
}

Fixed2 NavigationAgentComponent::GetWalkTarget(const Entity* target) const {
  const Fixed2 from = Position();
  if (navigation_->IsBlocked(from)) {
    throw std::runtime_error("[NavigationAgentComponent] Unable to get a walk-target if we are inside a blocked cell");
  }
  target = GetCarrier(target);
  if (const auto* blocker = target->TryGetComponent<INavigationBlocker>()) {
    return navigation_->ClosestReachablePoint(from, blocker, Layer());
  }
  // A target that isn't a flock member has a radius of zero.
  const Fixed2 center = GetPosition(target).XZ();
  const Fixed2 edge = center + (from - center).Normalized() * GetFlockRadius(target);
  return navigation_->ClosestReachablePoint(from, edge, Layer());
}

Fixed NavigationAgentComponent::GetDistance(const Entity* target) const {
  target = GetCarrier(target);
  if (const auto* blocker = target->TryGetComponent<INavigationBlocker>()) {
    return navigation_->GetDistance(Position(), blocker);
  }
  return (GetPosition(target).XZ() - Position()).Magnitude() - GetFlockRadius(target);
}

INavigationBlocker* NavigationAgentComponent::GetDestructableBlocker(const Entity* target) {
  if (!navigation_->GetPath(Position(), GetWalkTarget(target), &pathCache_, Layer())) return nullptr;
  for (const NavigationWaypoint& waypoint : pathCache_) {
    if (waypoint.WayPointType == WaypointType::Jump) return nullptr;
    if (waypoint.WayPointType == WaypointType::Destroy) return waypoint.DestroyTarget;
  }
  return nullptr;
}

void NavigationAgentComponent::Describe(DescriptionWriter* writer) const {
  writer->AddNumber(ComponentStats::Speed, "unitinspector_stat_speed", Speed(), Speed(), "0.#");
}

}  // namespace game
