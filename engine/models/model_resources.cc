/*
 * Holds the materials and the blob square that the models of an app share, and a ring of the
 * latest scenery changes. Each change raises the version, and the old version modulo the ring's
 * size is its slot, so whoever kept a version can ask what has changed since.
 */
#include "engine/models/model_resources.h"

#include "engine/app/app.h"
#include "engine/models/lighting.h"
#include "engine/scene/transform.h"

namespace game {

ModelResources& ModelResources::Current() { return App::Current().Global<ModelResources>(); }

ModelResources::ModelResources()
    : solid_{Material::Create("shaders/unit.shader"), Material::Create("shaders/scenery.shader")},
      faded_{Material::Create("shaders/unit_faded.shader"), Material::Create("shaders/scenery_faded.shader")},
      blobMaterial_(Material::Create("shaders/blob_shadow.shader")),
      blobMesh_(CreateAsset<Mesh>()) {
  MeshData& square = blobMesh_->Edit();
  square.Positions = {{-1, 0, -1}, {-1, 0, 1}, {1, 0, 1}, {1, 0, -1}};
  // Not needed, but drivers compile a shader again for a mesh that lacks some of the values that it reads.
  square.Colors.assign(4, {255, 255, 255, 255});
  square.Uv0.assign(4, Vector4(0));
  square.Indices = {0, 1, 2, 2, 3, 0};
  Lighting::Current();  // its first use sets the default light
}

void ModelResources::NoteSceneryChange(Transform* place, const Bounds& box) {
  changes_[sceneryVersion_++ % changes_.size()] = {place, box, TransformBounds(place->LocalToWorld(), box)};
}

std::optional<Bounds> ModelResources::FindSceneryChanges(uint32_t version) const {
  // The ring keeps 16 changes. At version 20, a question from version 4 can still be answered, but
  // one from 3 can't, as slot 3 was overwritten.
  if (sceneryVersion_ - version > changes_.size()) return std::nullopt;
  std::optional<Bounds> all;
  for (; version != sceneryVersion_; ++version) {
    const std::optional<SceneryChange>& change = changes_[version % changes_.size()];
    // An empty slot stands for a change without a box, which makes the whole answer unknown.
    if (!change) return std::nullopt;
    const Bounds box =
        change->Place ? TransformBounds(change->Place->LocalToWorld(), change->Box) : change->LastWorldBox;
    all = Encapsulate(all.value_or(box), box);
  }
  return all;
}

}  // namespace game
