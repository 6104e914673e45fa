// The built form of a model: 20 bytes for a vertex, 6 for a triangle, and a checksum at the end.
#pragma once

#include <string>
#include <string_view>

#include "engine/models/model_data.h"

namespace game {

/// Throws if a mesh has more than 65,535 vertices.
std::string EncodeModel(const ModelData& model);
/// Throws if the bytes are damaged. The name is for that error.
ModelData DecodeModel(std::string_view bytes, std::string_view name);

}  // namespace game
