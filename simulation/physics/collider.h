#pragma once

#include "simulation/math/boxes.h"

namespace game {

class Entity;

/// A collision shape in world space that moves with its entity.
class ICollider3D {
 public:
  virtual Entity* Owner() const = 0;

  virtual Fixed3 FindClosestPoint(const Fixed3& point) = 0;
  virtual bool Contains(const Fixed3& point) = 0;
  virtual RayHit3D Raycast(const Ray3D& ray) = 0;
  virtual AABox GetBoundingBox() = 0;
  virtual bool IsOverlapping(const AABox& box) = 0;

  /// A cached box that encloses the shape, or null. Not virtual, so that long lists can be culled quickly.
  const AABox* KnownBounds() const { return knownBounds_; }

 protected:
  const AABox* knownBounds_ = nullptr;
};

}  // namespace game
