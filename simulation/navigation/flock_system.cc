#include "simulation/navigation/flock_system.h"

namespace game {

namespace {

constexpr Fixed FORCE_MULTIPLIER = Fixed::Half;
constexpr Fixed BLOCKER_SEPERATION_MULTIPLIER = Fixed::One + Fixed::Half;

}  // namespace

void FlockSystem::Update(IThreadInteruptable* interuptHandle) {
  PushAll();
  if (interuptHandle) interuptHandle->MarkSafe();
  for (size_t i = 0; i < members_.Count(); ++i) {
    if (members_[i]->Active()) members_[i]->Apply();
  }
}

void FlockSystem::PushAll() {
  bodies_.clear();
  Fixed largestRadius = 0;
  for (size_t i = 0; i < members_.Count(); ++i) {
    FlockMemberComponent* member = members_[i];
    if (!member->Active()) continue;
    const Body body{member, member->Position(), member->Radius(), static_cast<int32_t>(i), NONE};
    member->Push(navigation_->GetForce(body.Position, body.Radius * BLOCKER_SEPERATION_MULTIPLIER));
    largestRadius = Fixed::Max(largestRadius, body.Radius);
    bodies_.push_back(body);
  }

  // Each body meets those that came before it. The cells are a little larger than needed, so that rounding can't put
  // two that touch further apart.
  const Fixed cellsPerUnit = 1 / (largestRadius * 2 + Fixed::SmallNumber);
  cells_.fill(NONE);
  for (size_t i = 0; i < bodies_.size(); ++i) {
    Body& body = bodies_[i];
    const int32_t column = Fixed::FloorToInt(body.Position.X * cellsPerUnit) % GRID_SIZE;
    const int32_t row = Fixed::FloorToInt(body.Position.Y * cellsPerUnit) % GRID_SIZE;
    for (int32_t y = row - 1; y <= row + 1; ++y) {
      for (int32_t x = column - 1; x <= column + 1; ++x) {
        for (int32_t other = FirstInCell(x, y); other != NONE; other = bodies_[static_cast<size_t>(other)].NextInCell) {
          PushApart(bodies_[static_cast<size_t>(other)], body);
        }
      }
    }
    int32_t& first = FirstInCell(column, row);
    body.NextInCell = first;
    first = static_cast<int32_t>(i);
  }
}

void FlockSystem::PushApart(const Body& a, const Body& b) {
  const Fixed2 way = b.Position - a.Position;
  const Fixed sqrDistance = way.SqrMagnitude();
  const Fixed reach = a.Radius + b.Radius;
  if (sqrDistance >= reach * reach) return;

  const Fixed distance = Fixed::Sqrt(sqrDistance);
  const Fixed overlap = a.Radius - distance + b.Radius;
  const Fixed2 direction =
      distance == Fixed::Zero ? Fixed2(a.Index % 3 - 1, b.Index % 3 - 1).Normalized() : way / distance;
  const Fixed weights = b.Member->Weight() + a.Member->Weight();
  const Fixed ratio = weights == Fixed::Zero ? Fixed::Half : b.Member->Weight() / weights;
  a.Member->Push(direction * -ratio * overlap * FORCE_MULTIPLIER);
  b.Member->Push(direction * (1 - ratio) * overlap * FORCE_MULTIPLIER);
}

}  // namespace game
