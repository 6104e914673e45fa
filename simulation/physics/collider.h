#pragma once

#include "simulation/math/boxes.h"

namespace game {

class Entity;

/// A solid shape in the world that follows its entity.
class ICollider3D {
 public:
  virtual Entity* Owner() const = 0;

  virtual Fixed3 FindClosestPoint(const Fixed3& point) = 0;
  virtual bool Contains(const Fixed3& point) = 0;
  virtual RayHit3D Raycast(const Ray3D& ray) = 0;
  virtual AABox GetBoundingBox() = 0;
  virtual bool IsOverlapping(const AABox& box) = 0;

  /// The bounding box if it is known without work, otherwise none. It costs no call: long lists are sifted by it.
  const AABox* KnownBounds() const { return knownBounds_; }

 protected:
  const AABox* knownBounds_ = nullptr;
};

}  // namespace game
