#pragma once

#include <span>

#include "engine/models/model_source.h"

namespace game {

/// One mesh of all the parts, with the lists that `Model::GetMesh` describes. The same parts always give the same mesh.
MeshData MeshParts(std::span<const ModelPart> parts, Detail detail);

}  // namespace game
