#pragma once

#include <array>
#include <cstdint>

#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"
#include "engine/models/model_data.h"

namespace game {

// The values that shaders/model.glsl reads.
inline constexpr PropertyId TEAM_COLOR = "_TeamColor";
inline constexpr PropertyId MODEL_TINT = "_Tint";
inline constexpr PropertyId MODEL_FLASH = "_Flash";
inline constexpr PropertyId MODEL_BONES = "_Bones";
inline constexpr PropertyId SKINNED_KEYWORD = "SKINNED";

/// What the models of one `App` share.
class ModelResources {
 public:
  static ModelResources& Current();
  ModelResources();

  Material& Solid(ModelStyle style) const { return *solid_[static_cast<size_t>(style)]; }
  /// For a model that can be seen through.
  Material& Faded(ModelStyle style) const { return *faded_[static_cast<size_t>(style)]; }
  const Material& BlobMaterial() const { return *blobMaterial_; }
  /// A level square from -1 to 1.
  const Mesh& BlobMesh() const { return *blobMesh_; }

  /// Grows whenever scenery that casts a shadow comes or goes.
  uint32_t SceneryVersion() const { return sceneryVersion_; }
  void NoteSceneryChange() { ++sceneryVersion_; }

 private:
  std::array<Owned<Material>, 2> solid_;
  std::array<Owned<Material>, 2> faded_;
  Owned<Material> blobMaterial_;
  Owned<Mesh> blobMesh_;
  uint32_t sceneryVersion_ = 0;
};

}  // namespace game
