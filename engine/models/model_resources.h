#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"
#include "engine/math/bounds.h"
#include "engine/models/model_data.h"

namespace game {

class Transform;

// The values that shaders/model.glsl reads.
inline constexpr PropertyId TEAM_COLOR = "_TeamColor";
inline constexpr PropertyId MODEL_TINT = "_Tint";
inline constexpr PropertyId MODEL_FLASH = "_Flash";
inline constexpr PropertyId MODEL_BONES = "_Bones";
inline constexpr PropertyId OUTLINE_WIDTH = "_OutlineWidth";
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
  /// Anything may have changed.
  void NoteSceneryChange() { changes_[sceneryVersion_++ % changes_.size()].reset(); }
  /// Only what is in that box of the transform's space has changed.
  void NoteSceneryChange(Transform* place, const Bounds& box);
  /// The box around all that has changed since an earlier version. None if that isn't known.
  std::optional<Bounds> FindSceneryChanges(uint32_t version) const;

 private:
  struct SceneryChange {
    Ref<Transform> Place;  // new scenery is often moved to its place after it was made
    Bounds Box;
    Bounds LastWorldBox;  // for when it has been destroyed
  };

  std::array<Owned<Material>, 2> solid_;
  std::array<Owned<Material>, 2> faded_;
  Owned<Material> blobMaterial_;
  Owned<Mesh> blobMesh_;
  uint32_t sceneryVersion_ = 0;
  std::array<std::optional<SceneryChange>, 16> changes_;  // the latest
};

}  // namespace game
