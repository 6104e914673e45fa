#include "engine/models/model.h"

#include <glm/gtc/matrix_transform.hpp>
#include <optional>
#include <utility>

#include "engine/models/mesher.h"
#include "engine/models/model_file.h"
#include "engine/models/model_source.h"

namespace game {

std::string Model::Build(const AssetSource& source) {
  const ModelSource read = ReadModelSource(source);
  return EncodeModel({read.Traits, {MeshParts(read.Parts, Detail::Coarse), MeshParts(read.Parts, Detail::Fine)}});
}

Owned<Asset> Model::Load(const AssetFile& file) {
  ModelData data = DecodeModel(file.Bytes, file.Name);
  Owned<Model> model = CreateAsset<Model>();
  model->traits_ = std::move(data.Traits);
  for (size_t detail = 0; detail < DETAIL_COUNT; ++detail) {
    model->meshes_[detail] = CreateAsset<Mesh>();
    MeshData& mesh = model->meshes_[detail]->Edit();
    mesh = std::move(data.Meshes[detail]);
    for (size_t bone = 0; bone < model->traits_.BoneCount; ++bone) {
      mesh.BindPoses.push_back(glm::translate(Matrix4(1), -model->traits_.Joints[bone].Position));
    }
  }
  model->MeasureBones();
  return model;
}

void Model::MeasureBones() {
  if (traits_.BoneCount == 0) return;
  std::vector<std::optional<Bounds>> boxes(traits_.BoneCount);
  for (const Owned<Mesh>& mesh : meshes_) {
    const MeshData& data = mesh->Data();
    for (size_t i = 0; i < data.Positions.size(); ++i) {
      const Vector3 local = data.Positions[i] - traits_.Joints[data.Bones[i]].Position;
      std::optional<Bounds>& box = boxes[data.Bones[i]];
      box = Encapsulate(box.value_or(Bounds{local, local}), {local, local});
    }
  }
  for (const std::optional<Bounds>& box : boxes) boneBounds_.push_back(box.value_or(Bounds{}));
}

}  // namespace game
