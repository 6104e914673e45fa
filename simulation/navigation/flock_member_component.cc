/*
 * Pushes a unit aside by the force gathered in force_. Apply spends that force: GiveWay turns it
 * into a step, shortens the step at walls and moves the owner. Until a navigation system is
 * registered, Apply does nothing.
 */
#include "simulation/navigation/flock_member_component.h"

#include "simulation/entities/entity_extensions.h"
#include "simulation/math/rng.h"
#include "simulation/physics/transform_component.h"

namespace game {

namespace {

constexpr Fixed MIN_FORCE_FOR_PUSH = Fixed::One / 5;
constexpr Fixed MAX_FORCE_ANGLE = 1;  // radians
constexpr int MAX_RAYCAST_RESOLVE_ITERATIONS = 3;

}  // namespace

void FlockMemberComponent::RegisterNavigationSystem(NavigationSystem* navigation) {
  navigation_ = navigation;
  transform_ = Owner()->TryGetOwnComponent<TransformComponent>();
}

Fixed3 FlockMemberComponent::GetPlace() const { return transform_ ? transform_->Position() : GetPosition(Owner()); }

bool FlockMemberComponent::Active() const { return GetPlace().Y <= Fixed::SmallNumber; }

Fixed2 FlockMemberComponent::Position() const { return GetPlace().XZ(); }

void FlockMemberComponent::Apply() {
  if (!navigation_) return;
  // Squares are compared to save a root: (0.1, 0.1) gives 0.02, below 0.04, so the unit stays.
  if (force_.SqrMagnitude() >= MIN_FORCE_FOR_PUSH * MIN_FORCE_FOR_PUSH) GiveWay();
  // Weak forces are cleared too, so they don't add up over several calls.
  force_ = Fixed2::Zero;
}

void FlockMemberComponent::GiveWay() {
  // Rotate the force randomly, or units that push each other head-on would never get past each other.
  const Fixed chance = Random()->Value();
  Fixed2 way = force_.Rotate(Fixed::Lerp(-MAX_FORCE_ANGLE, MAX_FORCE_ANGLE, chance));

  const Fixed2 from = Position();
  for (int i = 0; i < MAX_RAYCAST_RESOLVE_ITERATIONS; ++i) {
    const RayHit2D wall = navigation_->Raycast(from, from + way);
    if (!wall) break;
    // Takes out the part that runs into the wall and slides along it: (3, 4) against the normal
    // (0, -1) leaves (3, 0).
    way -= Fixed2::Project(way, wall.surfaceNormal);
  }
  SetPosition(Owner(), navigation_->ClampOnNavigationSystem(from + way).X0Y());
}

}  // namespace game
