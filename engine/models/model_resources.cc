#include "engine/models/model_resources.h"

#include "engine/app/app.h"
#include "engine/models/lighting.h"

namespace game {

ModelResources& ModelResources::Current() { return App::Current().Global<ModelResources>(); }

ModelResources::ModelResources()
    : solid_{Material::Create("shaders/unit.shader"), Material::Create("shaders/scenery.shader")},
      faded_{Material::Create("shaders/unit_faded.shader"), Material::Create("shaders/scenery_faded.shader")},
      blobMaterial_(Material::Create("shaders/blob_shadow.shader")),
      blobMesh_(CreateAsset<Mesh>()) {
  MeshData& square = blobMesh_->Edit();
  square.Positions = {{-1, 0, -1}, {-1, 0, 1}, {1, 0, 1}, {1, 0, -1}};
  square.Indices = {0, 1, 2, 2, 3, 0};
  Lighting::Current();  // its first use sets the default light
}

}  // namespace game
