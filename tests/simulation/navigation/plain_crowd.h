// A randomly placed crowd, and a naive flock update as a reference for FlockSystem.
#pragma once

#include "simulation/navigation/flock_member_component.h"
#include "tests/simulation/battle.h"

namespace game {

using Crowd = std::vector<FlockMemberComponent*>;

inline core::Entity CrowdMember() { return StoredEntity("unit", core::FlockMemberComponent()); }

/// Units of different sizes in a square around the centre. The first eight share one spot; some are in the air, and
/// some have no weight.
inline Crowd PlaceCrowd(Battle* battle, int32_t count, const Fixed2& center, Fixed halfSide) {
  RNG random(count);
  Crowd crowd;
  for (int32_t i = 0; i < count; ++i) {
    const Fixed x = center.X + RNGUtils::RandomBetween(random, -halfSide, halfSide);
    const Fixed z = center.Y + RNGUtils::RandomBetween(random, -halfSide, halfSide);
    const Fixed2 place = i < 8 ? center : Fixed2(x, z);
    const Fixed radius = RNGUtils::RandomBetween(random, Fixed::Half, Fixed(1));
    const int32_t height = i % 16 == 15 ? 1 : 0;
    auto* member =
        battle->Place("unit", &battle->Attackers, {place.X, height, place.Y})->TryGetComponent<FlockMemberComponent>();
    *member->MutableStored()->mutable_sradius() = ToStored(radius);
    *member->MutableStored()->mutable_sweight() = ToStored(Fixed(i % 4));
    crowd.push_back(member);
  }
  return crowd;
}

namespace plain {

/// Tests every pair of members.
inline void CrowdStep(NavigationSystem* navigation, const Crowd& crowd) {
  for (size_t i = 0; i < crowd.size(); ++i) {
    FlockMemberComponent* a = crowd[i];
    if (!a->Active()) continue;
    a->Push(navigation->GetForce(a->Position(), a->Radius() * (Fixed::One + Fixed::Half)));
    for (size_t j = i + 1; j < crowd.size(); ++j) {
      FlockMemberComponent* b = crowd[j];
      if (!b->Active()) continue;
      const Fixed2 d = b->Position() - a->Position();
      const Fixed s = a->Radius() + b->Radius();
      if (d.SqrMagnitude() >= s * s) continue;
      const Fixed distance = d.Magnitude();
      const Fixed overlap = a->Radius() - distance + b->Radius();
      const Fixed2 spread(static_cast<int32_t>(i % 3) - 1, static_cast<int32_t>(j % 3) - 1);
      const Fixed2 direction = distance == 0 ? spread.Normalized() : d / distance;
      const Fixed weights = b->Weight() + a->Weight();
      const Fixed ratio = weights == 0 ? Fixed::Half : b->Weight() / weights;
      a->Push(direction * -ratio * overlap * Fixed::Half);
      b->Push(direction * (1 - ratio) * overlap * Fixed::Half);
    }
  }
  for (FlockMemberComponent* member : crowd) {
    if (member->Active()) member->Apply();
  }
}

}  // namespace plain

}  // namespace game
