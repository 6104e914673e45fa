// The engine's space: x is right, y is up and z is forward, so it is left-handed.
#pragma once

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

namespace game {

// GLM leaves these uninitialised unless they are given a value or `{}`.
using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Quaternion = glm::quat;
using Matrix4 = glm::mat4;

inline constexpr Vector3 WORLD_RIGHT{1, 0, 0};
inline constexpr Vector3 WORLD_UP{0, 1, 0};
inline constexpr Vector3 WORLD_FORWARD{0, 0, 1};
inline constexpr Quaternion NO_ROTATION{1, 0, 0, 0};

}  // namespace game
