#pragma once

namespace game {

/// Smooth noise from 0 to 1, with about one hill or valley per unit. It is 0.5 where both coordinates are whole.
float PerlinNoise(float x, float y);

}  // namespace game
