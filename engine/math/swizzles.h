// Moves between the plane and space. A name lists what goes into each place of the result, and 0 stands for zero.
// Every other order of coordinates is in <glm/gtx/vec_swizzle.hpp>, in lower case: `glm::zyx(v)`.
#pragma once

#include "engine/math/vectors.h"

namespace game {

/// A point of the battlefield, on the ground of the world.
constexpr Vector3 X0Y(Vector2 v) { return {v.x, 0, v.y}; }
constexpr Vector3 XY0(Vector2 v) { return {v.x, v.y, 0}; }

/// A point of the world, on the battlefield's plane.
constexpr Vector2 XZ(Vector3 v) { return {v.x, v.z}; }
constexpr Vector2 XY(Vector3 v) { return {v.x, v.y}; }
constexpr Vector3 X0Z(Vector3 v) { return {v.x, 0, v.z}; }
constexpr Vector3 XZ0(Vector3 v) { return {v.x, v.z, 0}; }

}  // namespace game
