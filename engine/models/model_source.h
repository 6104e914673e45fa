#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/assets/file_kind.h"
#include "engine/math/color.h"
#include "engine/models/model_data.h"
#include "engine/models/shape.h"

namespace game {

/// An entry of a palette.
struct Paint {
  Vector3 Rgb{1};
  bool IsTeam = false;
  bool IsMetal = false;
};

/// One painted shape at its place in a model. model.h explains the values.
struct ModelPart {
  enum class Shading : uint8_t { Smooth, Flat, Up };

  Shape Form;
  Matrix4 ToModel{1};
  uint8_t Bone = 0;
  std::optional<Detail> Only;
  Paint Sides;
  Paint Top;
  float Glow = 0;
  float Variation = 0;
  float Roughness = 0;
  float Sway = 0;
  Shading Shades = Shading::Smooth;
  bool HasOutline = true;
};

/// A `.model` file with every `use`, copy and stone spelled out.
struct ModelSource {
  ModelTraits Traits;
  std::vector<ModelPart> Parts;
};

/// Throws `SourceError`.
ModelSource ReadModelSource(const AssetSource& source);

}  // namespace game
