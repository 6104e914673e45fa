/*
 * Maps GLM's Perlin noise from about -1..1 to 0..1, clamping any overshoot.
 */
#include "engine/math/noise.h"

#include <glm/gtc/noise.hpp>

#include "engine/math/scalars.h"
#include "engine/math/vectors.h"

namespace game {

float PerlinNoise(float x, float y) { return Clamp01(0.5f + 0.5f * glm::perlin(Vector2(x, y))); }

}  // namespace game
