#pragma once

#include <utility>
#include <vector>

#include "simulation/match/capabilities.h"
#include "simulation/match/service_injector.h"
#include "simulation/physics/collider_groups.h"

namespace game {

/// Raycasts and overlap queries. There is no spatial index: every query scans a whole list. The list's order breaks
/// ties and is the order of the results.
///
/// A filter takes an ICollider3D* and returns true to accept it. Output vectors are cleared first; the caller owns them
/// and can reuse them.
class PhysicsSystem {
 public:
  using Colliders = CompoundReadOnlyList<ICollider3D>;

  struct Everything {
    bool operator()(const ICollider3D*) const { return true; }
  };

  struct Hit {
    ICollider3D* collider = nullptr;
    Fixed time = Fixed::MaxValue;
    Fixed3 surfaceNormal;

    explicit operator bool() const { return collider; }
  };

  /// Injects itself into every IPhysicsInteractor component, including those added later.
  explicit PhysicsSystem(IReadOnlyEntitySet* entities) : colliderGroups_(entities), injector_(entities, this) {}

  const ComponentCache<ICollider3D>& GetColliders(ColliderGroups::ID id) const { return colliderGroups_[id]; }

  /// The nearest hit within `distance`, inclusive.
  template <class Filter = Everything>
  static Hit Raycast(const Colliders& colliders, const Ray3D& ray, Fixed distance, Filter filter = {}) {
    Hit nearest;
    ForEachHit(colliders, ray, distance, filter, [&](ICollider3D* collider, const RayHit3D& hit) {
      if (hit.time < nearest.time) nearest = {collider, hit.time, hit.surfaceNormal};
    });
    return nearest;
  }
  template <class Filter = Everything>
  Hit Raycast(ColliderGroups::ID id, const Ray3D& ray, Fixed distance, Filter filter = {}) const {
    return Raycast(GetColliders(id), ray, distance, filter);
  }
  template <class Filter = Everything>
  Hit Raycast(ColliderGroups::ID id, const Fixed3& from, const Fixed3& to, Filter filter = {}) const {
    const Fixed3 way = to - from;
    const Fixed length = way.Magnitude();
    return Raycast(id, Ray3D(from, length == Fixed::Zero ? Fixed3::Forward : way / length), length, filter);
  }

  /// All colliders that the ray hits within `distance`.
  template <class Filter = Everything>
  static void RaycastAll(const Colliders& colliders, const Ray3D& ray, Fixed distance,
                         std::vector<ICollider3D*>* output, Filter filter = {}) {
    output->clear();
    ForEachHit(colliders, ray, distance, filter,
               [&](ICollider3D* collider, const RayHit3D&) { output->push_back(collider); });
  }
  template <class Filter = Everything>
  void RaycastAll(ColliderGroups::ID id, const Ray3D& ray, Fixed distance, std::vector<ICollider3D*>* output,
                  Filter filter = {}) const {
    RaycastAll(GetColliders(id), ray, distance, output, filter);
  }

  /// All colliders whose closest point is within the radius or, if the radius is zero, that contain the position.
  /// `ignoreY` only affects the distance: the closest point is still found in 3D.
  template <class Filter = Everything>
  static void OverlapSphere(const Colliders& colliders, const Fixed3& position, Fixed radius, bool ignoreY,
                            std::vector<ICollider3D*>* output, Filter filter = {}) {
    output->clear();
    colliders.ForEach([&](ICollider3D* collider) {
      const AABox* bounds = collider->KnownBounds();
      if (bounds && IsOutOfReach(*bounds, position, radius, ignoreY)) return;
      if (filter(collider) && IsWithin(collider, position, radius, ignoreY)) output->push_back(collider);
    });
  }
  template <class Filter = Everything>
  void OverlapSphere(ColliderGroups::ID id, const Fixed3& position, Fixed radius, bool ignoreY,
                     std::vector<ICollider3D*>* output, Filter filter = {}) const {
    OverlapSphere(GetColliders(id), position, radius, ignoreY, output, filter);
  }

  void Dispose();

 private:
  template <class Filter, class Visitor>
  static void ForEachHit(const Colliders& colliders, const Ray3D& ray, Fixed distance, Filter& filter, Visitor visit) {
    const AABox way = GetWay(ray, distance);
    colliders.ForEach([&](ICollider3D* collider) {
      const AABox* bounds = collider->KnownBounds();
      if (bounds && (IsApart(*bounds, way) || !IsHit(*bounds, ray))) return;
      if (!filter(collider)) return;
      const RayHit3D hit = collider->Raycast(ray);
      if (hit && hit.time <= distance) visit(collider, hit);
    });
  }

  // Broad phase. Nearly all colliders are far from a query, and testing their cached bounds is cheaper than calling the
  // filter. The colliders that remain are tested against their exact shape.

  /// A box around the ray up to `distance`, with a margin for rounding. Returns a huge box, which culls nothing, if the
  /// ray is very long or its hit times may overflow.
  static AABox GetWay(const Ray3D& ray, Fixed distance) {
    const Fixed3& frac = ray.DirectionFrac;
    if (distance > 1024 || Fixed::Min(frac.X, frac.Y, frac.Z) < -Fixed::BigNumber) {
      return {ray.Origin, Fixed3::One * Fixed::BigNumber};
    }
    AABox way(ray.Origin, Fixed3::Zero);
    way.Encapsulate(ray.GetPoint(distance));
    way.Grow(Fixed3::One * Fixed::SmallNumber * 2);
    return way;
  }

  /// Whether the boxes are disjoint. An axis counts only if they are close enough on it that hit times can't overflow.
  static bool IsApart(const AABox& a, const AABox& b) {
    const auto isApart = [&](size_t axis) {
      const Fixed distance = Fixed::Abs(a.Center[axis] - b.Center[axis]);
      return distance > a.Extents[axis] + b.Extents[axis] && distance < 128;
    };
    return isApart(0) || isApart(2) || isApart(1);
  }

  /// Whether the ray may hit something within the bounds. On an axis along which the ray barely moves, hit times can
  /// overflow for these bounds but not for the shape's own, which may be smaller. Such an axis rules out nothing.
  static bool IsHit(const AABox& bounds, const Ray3D& ray) {
    Fixed entry = Fixed::MinValue;
    Fixed exit = Fixed::MaxValue;
    for (const size_t axis : {0U, 2U, 1U}) {
      const Fixed way = bounds.Center[axis] - ray.Origin[axis];
      const Fixed extent = bounds.Extents[axis];
      const Fixed frac = ray.DirectionFrac[axis];
      if (frac < -Fixed::BigNumber || Fixed::Abs(way) + extent > 128) continue;
      Fixed t1 = (way - extent) * frac;
      Fixed t2 = (way + extent) * frac;
      if (t1 > t2) std::swap(t1, t2);
      if (t1 > entry) entry = t1;
      if (t2 < exit) exit = t2;
      if (exit < Fixed::Zero || entry > exit) return false;
    }
    return true;
  }

  /// Whether the bounds are certainly outside the radius. Includes a margin, because rounding can put a shape's closest
  /// point just outside its bounds.
  static bool IsOutOfReach(const AABox& bounds, const Fixed3& position, Fixed radius, bool ignoreY) {
    const Fixed3 way = position - bounds.Center;
    const Fixed reach = Fixed::Max(radius, 0);
    const auto isBeyond = [&](Fixed distance, Fixed extent) {
      return Fixed::Abs(distance) - extent - Fixed::SmallNumber > reach;
    };
    return isBeyond(way.X, bounds.Extents.X) || isBeyond(way.Z, bounds.Extents.Z) ||
           (!ignoreY && isBeyond(way.Y, bounds.Extents.Y));
  }

  static bool IsWithin(ICollider3D* collider, const Fixed3& position, Fixed radius, bool ignoreY);

  ColliderGroups colliderGroups_;
  ServiceInjector<&IPhysicsInteractor::RegisterPhysicsSystem> injector_;
};

}  // namespace game
