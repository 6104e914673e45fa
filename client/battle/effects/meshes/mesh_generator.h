#pragma once

#include "engine/graphics/mesh.h"

namespace game {

namespace MeshGenerator {

/// Two pyramids with flat faces, on a ring of radius 1 in the x-y plane.
MeshData GenerateDipyramid(Vector3 bottomPoint, Vector3 topPoint, int sides);

}  // namespace MeshGenerator

}  // namespace game
