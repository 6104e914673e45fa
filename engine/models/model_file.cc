#include "engine/models/model_file.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <glm/gtc/type_precision.hpp>
#include <limits>
#include <stdexcept>

#include "base/hash.h"
#include "engine/math/vector_math.h"

namespace game {
namespace {

static_assert(std::endian::native == std::endian::little, "Numbers are stored as they are in memory.");

constexpr uint32_t MODEL_SIGNATURE = 0x314C444D;  // "MDL1"
constexpr float POSITION_STEPS = 65535;

struct StoredVertex {
  glm::u16vec3 Position;  // within the mesh's bounds
  glm::i8vec3 Normal;
  glm::i8vec3 Outline;
  Color32 Paint;
  glm::u8vec3 Surface;
  uint8_t Bone;
};
static_assert(sizeof(StoredVertex) == 20);

uint64_t GetModelChecksum(std::string_view bytes) {
  Hash hash;
  hash.Add(bytes);
  return hash.Value();
}

template <class T>
void AppendValue(std::string* bytes, const T& value) {
  bytes->append(reinterpret_cast<const char*>(&value), sizeof value);
}

void AppendMesh(std::string* bytes, const MeshData& mesh) {
  if (mesh.Positions.size() > std::numeric_limits<uint16_t>::max()) {
    throw std::runtime_error(fmt::format("the model has {} vertices, and 65535 are allowed", mesh.Positions.size()));
  }
  const Bounds bounds = mesh.Measure();
  const Vector3 size = glm::max(bounds.Size(), 1e-6f);
  AppendValue(bytes, bounds.Min);
  AppendValue(bytes, size);
  AppendValue(bytes, static_cast<uint16_t>(mesh.Positions.size()));
  for (size_t i = 0; i < mesh.Positions.size(); ++i) {
    AppendValue(bytes, StoredVertex{glm::round((mesh.Positions[i] - bounds.Min) / size * POSITION_STEPS),
                                    glm::round(mesh.Normals[i] * 127.0f), glm::round(mesh.Tangents[i] * 127.0f),
                                    mesh.Colors[i], glm::round(mesh.Uv0[i] * 255.0f), mesh.Bones[i]});
  }
  AppendValue(bytes, static_cast<uint32_t>(mesh.Indices.size() / 3));
  for (const uint32_t index : mesh.Indices) AppendValue(bytes, static_cast<uint16_t>(index));
}

/// The checksum catches accidents. Everything is validated as well, because bundles are downloaded.
class ModelDecoder {
 public:
  ModelDecoder(std::string_view bytes, std::string_view name) : rest_(bytes), name_(name) {}

  ModelData Decode() {
    Require(rest_.size() >= sizeof(uint64_t));
    const std::string_view body = TakeBytes(rest_.size() - sizeof(uint64_t));
    Require(Take<uint64_t>() == GetModelChecksum(body));
    rest_ = body;
    Require(Take<uint32_t>() == MODEL_SIGNATURE);
    ModelData model{TakeTraits(), {}};
    for (MeshData& mesh : model.Meshes) mesh = TakeMesh(model.Traits.BoneCount);
    Require(rest_.empty());
    return model;
  }

 private:
  void Require(bool isRight) const {
    if (!isRight) throw std::runtime_error(fmt::format("[Model] '{}' is damaged.", name_));
  }

  std::string_view TakeBytes(size_t count) {
    Require(count <= rest_.size());
    const std::string_view taken = rest_.substr(0, count);
    rest_.remove_prefix(count);
    return taken;
  }

  template <class T>
  T Take() {
    std::array<char, sizeof(T)> bytes{};
    TakeBytes(sizeof(T)).copy(bytes.data(), sizeof(T));
    return std::bit_cast<T>(bytes);
  }

  float TakeFloat() {
    const float value = Take<float>();
    Require(std::isfinite(value));
    return value;
  }

  Vector3 TakeVector() {
    Vector3 vector;
    for (int i = 0; i < 3; ++i) vector[i] = TakeFloat();
    return vector;
  }

  ModelTraits TakeTraits() {
    ModelTraits traits;
    traits.Style = Take<ModelStyle>();
    traits.BlobRadius = TakeFloat();
    traits.TeamColor = Take<Color32>();
    traits.BoneCount = Take<uint8_t>();
    const size_t jointCount = Take<uint8_t>();
    Require(traits.Style <= ModelStyle::Scenery && traits.BoneCount <= std::min(jointCount, MAX_BONES));
    for (size_t i = 0; i < jointCount; ++i) {
      Joint& joint = traits.Joints.emplace_back();
      joint.Name = TakeBytes(Take<uint32_t>());
      joint.Parent = Take<uint8_t>();
      joint.Position = TakeVector();
      joint.Angles = TakeVector();
      Require(joint.Parent == Joint::NO_PARENT || joint.Parent < std::min(i, traits.BoneCount));
    }
    return traits;
  }

  MeshData TakeMesh(size_t boneCount) {
    MeshData mesh;
    const Vector3 corner = TakeVector();
    const Vector3 step = TakeVector() / POSITION_STEPS;
    const size_t vertexCount = Take<uint16_t>();
    for (size_t i = 0; i < vertexCount; ++i) {
      const auto vertex = Take<StoredVertex>();
      Require(vertex.Bone == 0 || vertex.Bone < boneCount);
      mesh.Positions.push_back(corner + Vector3(vertex.Position) * step);
      mesh.Normals.push_back(Normalized(Vector3(vertex.Normal)));
      mesh.Tangents.emplace_back(Normalized(Vector3(vertex.Outline)), 0);
      mesh.Colors.push_back(vertex.Paint);
      mesh.Uv0.emplace_back(Vector3(vertex.Surface) / 255.0f, 0);
      if (boneCount > 0) mesh.Bones.push_back(vertex.Bone);
    }
    for (uint64_t left = uint64_t{3} * Take<uint32_t>(); left > 0; --left) {
      mesh.Indices.push_back(Take<uint16_t>());
      Require(mesh.Indices.back() < vertexCount);
    }
    return mesh;
  }

  std::string_view rest_;
  std::string_view name_;
};

}  // namespace

std::string EncodeModel(const ModelData& model) {
  std::string bytes;
  AppendValue(&bytes, MODEL_SIGNATURE);
  AppendValue(&bytes, model.Traits.Style);
  AppendValue(&bytes, model.Traits.BlobRadius);
  AppendValue(&bytes, model.Traits.TeamColor);
  AppendValue(&bytes, static_cast<uint8_t>(model.Traits.BoneCount));
  AppendValue(&bytes, static_cast<uint8_t>(model.Traits.Joints.size()));
  for (const Joint& joint : model.Traits.Joints) {
    AppendValue(&bytes, static_cast<uint32_t>(joint.Name.size()));
    bytes += joint.Name;
    AppendValue(&bytes, joint.Parent);
    AppendValue(&bytes, joint.Position);
    AppendValue(&bytes, joint.Angles);
  }
  for (const MeshData& mesh : model.Meshes) AppendMesh(&bytes, mesh);
  AppendValue(&bytes, GetModelChecksum(bytes));
  return bytes;
}

ModelData DecodeModel(std::string_view bytes, std::string_view name) { return ModelDecoder(bytes, name).Decode(); }

}  // namespace game
