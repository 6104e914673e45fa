#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/graphics/mesh.h"

namespace game {

/// Coarse is for battles, and fine for portraits and menus.
enum class Detail : uint8_t { Coarse, Fine };
constexpr const char* EnumNames(Detail) { return "Coarse Fine"; }
inline constexpr size_t DETAIL_COUNT = 2;

enum class ModelStyle : uint8_t { Unit, Scenery };

/// The size of `_Bones` in shaders/model.glsl depends on this.
inline constexpr size_t MAX_BONES = 16;
inline constexpr size_t MAX_JOINTS = 64;

/// A bone or an attachment point, at rest.
struct Joint {
  static constexpr uint8_t NO_PARENT = 255;

  std::string Name;
  uint8_t Parent = NO_PARENT;  // the index of an earlier bone
  Vector3 Position{0};         // in the model's space
  Vector3 Angles{0};           // only attachment points are turned
};

/// All about a model except its shape.
struct ModelTraits {
  ModelStyle Style = ModelStyle::Unit;
  float BlobRadius = 0;
  /// For those who show it and choose none.
  Color32 TeamColor{0x2F, 0x7D, 0xFF, 0xFF};
  /// First the bones, then the attachment points.
  std::vector<Joint> Joints;
  size_t BoneCount = 0;
};

/// What a built model file holds.
struct ModelData {
  ModelTraits Traits;
  std::array<MeshData, DETAIL_COUNT> Meshes;
};

}  // namespace game
