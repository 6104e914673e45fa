#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/math/bounds.h"
#include "engine/math/color.h"

namespace game {

/// Vertices and the triangles or lines between them. Each list of vertex values is either empty or as long as
/// `Positions`. The comments give the names by which vertex shaders read them.
struct MeshData {
  enum class Topology : uint8_t { Triangles, Lines };

  /// Empties the lists, and keeps their memory.
  void Clear();
  /// Averages the normals of the triangles at each vertex.
  void RecalculateNormals();
  /// The box around the vertices.
  Bounds Measure() const;

  std::vector<Vector3> Positions;  // aPosition
  std::vector<Vector3> Normals;    // aNormal
  std::vector<Vector4> Tangents;   // aTangent
  std::vector<Color32> Colors;     // aColor; white if there are none
  std::vector<Vector4> Uv0;        // aUv0
  std::vector<Vector4> Uv1;        // aUv1
  std::vector<uint8_t> Bones;      // aBone: each vertex follows one bone
  std::vector<uint32_t> Indices;
  Topology Connects = Topology::Triangles;
  /// For each bone, from the mesh's space into the bone's.
  std::vector<Matrix4> BindPoses;
};

/// Geometry that can be drawn. Changes reach the graphics processor when it is next drawn.
class Mesh : public Asset {
 public:
  ~Mesh() override;

  const MeshData& Data() const { return data_; }
  /// Don't keep the reference: changes through it count only until the mesh is next used.
  MeshData& Edit();
  /// The box around its vertices.
  const Bounds& GetBounds() const;

  /// Brings OpenGL's copy up to date, and binds it. Throws if the lists don't fit each other. For `Graphics`.
  void Bind() const;

 private:
  void Upload() const;

  MeshData data_;
  mutable std::optional<Bounds> bounds_;
  mutable unsigned vertexArray_ = 0;
  mutable unsigned buffers_[2] = {};  // vertices and indices
  mutable bool isUploaded_ = false;
};

}  // namespace game
