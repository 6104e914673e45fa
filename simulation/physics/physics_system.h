#pragma once

#include <utility>
#include <vector>

#include "simulation/match/capabilities.h"
#include "simulation/physics/collider_groups.h"

namespace game {

/// Answers what a ray hits and what is near a point. There is no index: every question goes through a whole list, whose
/// order decides between equal answers and is that of the results.
///
/// A filter takes an ICollider3D* and says whether it counts. Lists of results belong to the caller, who uses them
/// again, and are emptied first.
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

  /// Hands itself to all components that ask for it, also to later ones.
  explicit PhysicsSystem(IReadOnlyEntitySet* entities);
  PhysicsSystem(const PhysicsSystem&) = delete;
  PhysicsSystem& operator=(const PhysicsSystem&) = delete;

  const ComponentCache<ICollider3D>& GetColliders(ColliderGroups::ID id) const { return colliderGroups_[id]; }

  /// The nearest hit up to the distance, which still counts.
  template <class Filter = Everything>
  Hit Raycast(const Colliders& colliders, const Ray3D& ray, Fixed distance, Filter filter = {}) const {
    return FindNearest(colliders, ray, distance, filter);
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

  /// For many rays through the same part of the battlefield: the colliders there, in their order.
  static std::vector<ICollider3D*> Select(const Colliders& colliders, AABox part);
  static Hit Raycast(const std::vector<ICollider3D*>& selected, const Ray3D& ray, Fixed distance) {
    return FindNearest(selected, ray, distance, Everything());
  }

  /// All that the ray hits up to the distance.
  template <class Filter = Everything>
  void RaycastAll(const Colliders& colliders, const Ray3D& ray, Fixed distance, std::vector<ICollider3D*>* output,
                  Filter filter = {}) const {
    output->clear();
    ForEachHit(colliders, ray, distance, filter,
               [&](ICollider3D* collider, const RayHit3D&) { output->push_back(collider); });
  }
  template <class Filter = Everything>
  void RaycastAll(ColliderGroups::ID id, const Ray3D& ray, Fixed distance, std::vector<ICollider3D*>* output,
                  Filter filter = {}) const {
    RaycastAll(GetColliders(id), ray, distance, output, filter);
  }

  /// All whose closest point is within the radius, or that contain the position if there is no radius. Without heights
  /// that point is still the closest in space.
  template <class Filter = Everything>
  void OverlapSphere(const Colliders& colliders, const Fixed3& position, Fixed radius, bool ignoreY,
                     std::vector<ICollider3D*>* output, Filter filter = {}) const {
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
  template <class List, class Filter>
  static Hit FindNearest(const List& colliders, const Ray3D& ray, Fixed distance, Filter filter) {
    Hit nearest;
    ForEachHit(colliders, ray, distance, filter, [&](ICollider3D* collider, const RayHit3D& hit) {
      if (hit.time < nearest.time) nearest = {collider, hit.time, hit.surfaceNormal};
    });
    return nearest;
  }

  template <class Visitor>
  static void ForEach(const Colliders& colliders, Visitor visit) {
    colliders.ForEach(visit);
  }
  template <class Visitor>
  static void ForEach(const std::vector<ICollider3D*>& colliders, Visitor visit) {
    for (ICollider3D* collider : colliders) visit(collider);
  }

  template <class List, class Filter, class Visitor>
  static void ForEachHit(const List& colliders, const Ray3D& ray, Fixed distance, Filter& filter, Visitor visit) {
    const AABox way = GetWay(ray, distance);
    ForEach(colliders, [&](ICollider3D* collider) {
      const AABox* bounds = collider->KnownBounds();
      if (bounds && (IsApart(*bounds, way) || !IsHit(*bounds, ray))) return;
      if (!filter(collider)) return;
      const RayHit3D hit = collider->Raycast(ray);
      if (hit && hit.time <= distance) visit(collider, hit);
    });
  }

  // Nearly all colliders are far from what is asked for, and known bounds show it in less time than a filter takes.
  // What they leave in gets the whole answer from its shape.

  /// Holds the ray up to the distance, with a margin for the last bits of what it hits. The box is endless if the ray
  /// is, or if its times may wrap.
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

  /// Only says so if they are also near enough that no time can wrap.
  static bool IsApart(const AABox& a, const AABox& b) {
    const auto isApart = [&](size_t axis) {
      const Fixed distance = Fixed::Abs(a.Center[axis] - b.Center[axis]);
      return distance > a.Extents[axis] + b.Extents[axis] && distance < 128;
    };
    return isApart(0) || isApart(2) || isApart(1);
  }

  /// Whether `bounds.Raycast(ray)` hits, given up at the first axis that rules it out.
  static bool IsHit(const AABox& bounds, const Ray3D& ray) {
    Fixed entry = Fixed::MinValue;
    Fixed exit = Fixed::MaxValue;
    for (const size_t axis : {0U, 2U, 1U}) {
      const Fixed way = bounds.Center[axis] - ray.Origin[axis];
      Fixed t1 = (way - bounds.Extents[axis]) * ray.DirectionFrac[axis];
      Fixed t2 = (way + bounds.Extents[axis]) * ray.DirectionFrac[axis];
      if (t1 > t2) std::swap(t1, t2);
      if (t1 > entry) entry = t1;
      if (t2 < exit) exit = t2;
      if (exit < Fixed::Zero || entry > exit) {
        // Times along an axis on which the ray hardly moves may wrap, and then a ray from within seems to miss.
        return Fixed::Abs(way) < bounds.Extents[axis] && bounds.Contains(ray.Origin);
      }
    }
    return true;
  }

  /// Whether no point of the bounds is within the radius. Leaves a margin, because the last bits of a shape's closest
  /// point may lie outside.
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
  void OnInteractorAdded(IPhysicsInteractor* interactor) { interactor->RegisterPhysicsSystem(this); }

  ColliderGroups colliderGroups_;
  ComponentCache<IPhysicsInteractor> physicsInteractors_;
};

}  // namespace game
