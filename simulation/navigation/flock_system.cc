#include "simulation/navigation/flock_system.h"

#include <array>

namespace game {

namespace {

constexpr Fixed FORCE_MULTIPLIER = Fixed::Half;
constexpr Fixed BLOCKER_SEPERATION_MULTIPLIER = Fixed::One + Fixed::Half;
constexpr int32_t GRID_SIZE = 32;

}  // namespace

void FlockSystem::Update(IThreadInteruptable* interuptHandle) {
  PushFromWalls();
  PushEachOther();
  if (interuptHandle) interuptHandle->MarkSafe();
  for (const Body& body : bodies_) body.Member->Apply();
}

void FlockSystem::PushFromWalls() {
  bodies_.clear();
  for (size_t i = 0; i < members_.Count(); ++i) {
    if (i + 4 < members_.Count()) __builtin_prefetch(members_[i + 4]);
    FlockMemberComponent* member = members_[i];
    if (!member->Active()) continue;
    const Body body{member, member->Position(), member->Radius(), member->Weight(), static_cast<int32_t>(i)};
    bodies_.push_back(body);
    member->Push(navigation_->GetForce(body.Position, body.Radius * BLOCKER_SEPERATION_MULTIPLIER));
  }
}

void FlockSystem::PushEachOther() {
  // A spatial hash. A cell is as wide as the largest body, plus a margin for rounding, so only bodies in the same or
  // neighbouring cells can touch. Cell coordinates wrap, so a small grid covers any position.
  Fixed largestRadius = 0;
  for (const Body& body : bodies_) largestRadius = Fixed::Max(largestRadius, body.Radius);
  const Fixed cellsPerUnit = 1 / (largestRadius * 2 + Fixed::SmallNumber);
  std::array<const Body*, GRID_SIZE * GRID_SIZE> cells{};
  const auto firstIn = [&](int32_t column, int32_t row) -> const Body*& {
    return cells[static_cast<size_t>(row & (GRID_SIZE - 1)) * GRID_SIZE +
                 static_cast<size_t>(column & (GRID_SIZE - 1))];
  };

  // Test each body against the earlier ones and then insert it, so that each pair is tested once.
  touched_.resize(bodies_.size());
  for (Body& body : bodies_) {
    const int32_t column = Fixed::FloorToInt(body.Position.X * cellsPerUnit) % GRID_SIZE;
    const int32_t row = Fixed::FloorToInt(body.Position.Y * cellsPerUnit) % GRID_SIZE;
    // Whether two bodies touch is hard to predict for the processor, so find them all without a branch, and push later.
    size_t count = 0;
    for (int32_t y = row - 1; y <= row + 1; ++y) {
      for (int32_t x = column - 1; x <= column + 1; ++x) {
        for (const Body* other = firstIn(x, y); other; other = other->NextInCell) {
          touched_[count] = other;
          count += AreTouching(*other, body);
        }
      }
    }
    for (size_t i = 0; i < count; ++i) PushApart(*touched_[i], body);
    body.NextInCell = firstIn(column, row);
    firstIn(column, row) = &body;
  }
}

bool FlockSystem::AreTouching(const Body& a, const Body& b) {
  const Fixed reach = a.Radius + b.Radius;
  return (b.Position - a.Position).SqrMagnitude() < reach * reach;
}

void FlockSystem::PushApart(const Body& a, const Body& b) {
  const Fixed2 way = b.Position - a.Position;
  const Fixed distance = way.Magnitude();
  const Fixed overlap = a.Radius - distance + b.Radius;
  const Fixed2 direction =
      distance == Fixed::Zero ? Fixed2(a.Index % 3 - 1, b.Index % 3 - 1).Normalized() : way / distance;
  // Most weigh the same, and a division is slow.
  const Fixed ratio = a.Weight == b.Weight ? Fixed::Half : b.Weight / (a.Weight + b.Weight);
  a.Member->Push(direction * -ratio * overlap * FORCE_MULTIPLIER);
  b.Member->Push(direction * (1 - ratio) * overlap * FORCE_MULTIPLIER);
}

}  // namespace game
