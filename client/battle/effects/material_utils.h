#pragma once

#include <string_view>

#include "engine/graphics/material.h"

/// Shared, unlit materials for immediate drawing. Each is made at its first use.
namespace game::MaterialUtils {

Material& BlendMaterial();
/// Nothing hides what it draws.
Material& BlendInfrontMaterial();
Material& AddMaterial();

/// Throws if there is no such shader.
Owned<Material> CreateMaterial(std::string_view shaderPath);

}  // namespace game::MaterialUtils
