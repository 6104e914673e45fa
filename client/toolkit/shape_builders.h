// The simulation's shapes at the place of a scene object. They take its position and rotation in the world, but only
// its local scale.
#pragma once

#include "engine/scene/transform.h"
#include "simulation/math/boxes.h"
#include "simulation/math/capsule.h"
#include "simulation/math/sphere.h"

namespace game {

/// The scale is its size. The rotation is ignored.
AABox CreateAABox(const Transform& transform);
/// The scale is its size. Throws std::runtime_error if that is zero on an axis.
Box CreateBox(const Transform& transform);
Capsule CreateCapsule(const Transform& transform, float radius, float height);
/// The radius is multiplied by the length of the scale vector, which is 1.73 for an object that isn't scaled.
Sphere CreateSphere(const Transform& transform, float radius);

}  // namespace game
