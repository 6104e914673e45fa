#include "engine/models/mesher.h"

#include <algorithm>
#include <array>
#include <vector>

#include "engine/core/chance.h"
#include "engine/math/vector_math.h"
#include "engine/models/occlusion.h"

namespace game {
namespace {

constexpr float FOOT_DARKENING = 0.16f;
/// A face whose normal has at least this much y gets the colour of the top.
constexpr float TOP_FACING = 0.72f;

/// A closed surface whose triangles share their corners.
struct Solid {
  using Triangle = std::array<uint32_t, 3>;

  void AddTriangle(uint32_t a, uint32_t b, uint32_t c) {
    if (a != b && b != c && c != a) Triangles.push_back({a, b, c});
  }
  uint32_t AddCorner(Vector3 position) {
    Corners.push_back(position);
    return static_cast<uint32_t>(Corners.size() - 1);
  }

  std::vector<Vector3> Corners;
  std::vector<Triangle> Triangles;
};

/// Fills a loop of corners. A large one gets a corner in its middle, which can be lighter than its buried rim.
void CloseLoop(const std::vector<uint32_t>& loop, Solid* solid) {
  uint32_t hub = loop[0];
  if (loop.size() > 4 && loop[0] != loop[1]) {
    Vector3 sum(0);
    for (const uint32_t corner : loop) sum += solid->Corners[corner];
    hub = solid->AddCorner(sum / static_cast<float>(loop.size()));
  }
  for (size_t i = 0; i < loop.size(); ++i) solid->AddTriangle(hub, loop[i], loop[(i + 1) % loop.size()]);
}

/// Rings may run either way round, and parts may be mirrored. A solid that is inside out has a negative volume.
void TurnRightSideOut(Solid* solid) {
  float volume = 0;
  const auto at = [&](uint32_t corner) { return solid->Corners[corner] - solid->Corners[0]; };
  for (const auto& [a, b, c] : solid->Triangles) volume += glm::dot(at(a), glm::cross(at(b), at(c)));
  if (volume >= 0) return;
  for (Solid::Triangle& triangle : solid->Triangles) std::swap(triangle[1], triangle[2]);
}

Solid JoinRings(const ModelPart& part, Detail detail, Chance& chance) {
  Solid solid;
  std::vector<uint32_t> previous;
  for (const Ring& ring : MakeRings(part.Form, detail)) {
    const bool isTip = std::ranges::all_of(ring, [&](Vector3 point) { return IsNearlyZero(point - ring[0]); });
    std::vector<uint32_t> loop;
    for (Vector3 point : ring) {
      for (int axis = 0; axis < 3; ++axis) point[axis] += chance.Between(-part.Roughness, part.Roughness);
      loop.push_back(isTip && !loop.empty() ? loop[0] : solid.AddCorner(part.ToModel * Vector4(point, 1)));
    }
    if (previous.empty()) CloseLoop({loop.rbegin(), loop.rend()}, &solid);
    for (size_t i = 0; i < previous.size(); ++i) {
      const size_t next = (i + 1) % loop.size();
      solid.AddTriangle(previous[i], previous[next], loop[next]);
      solid.AddTriangle(previous[i], loop[next], loop[i]);
    }
    previous = std::move(loop);
  }
  CloseLoop(previous, &solid);
  TurnRightSideOut(&solid);
  return solid;
}

/// Faces that meet at a smaller angle than the one with this cosine are shaded as one curved surface.
float GetCreaseCosine(const ModelPart& part, Detail detail) {
  if (part.Shades == ModelPart::Shading::Flat) return 0.995f;
  if (part.Form.Is == Shape::Kind::Box || part.Form.Is == Shape::Kind::Plate) return 0.975f;
  if (part.Form.Is == Shape::Kind::Ball) return -1;
  return detail == Detail::Fine ? 0.7f : 0.25f;
}

/// Gives a solid normals and colours, and appends it to a mesh.
class SolidPainter {
 public:
  SolidPainter(const ModelPart& part, Detail detail, uint32_t seed, MeshData* mesh)
      : part_(part), creaseCosine_(GetCreaseCosine(part, detail)), mesh_(*mesh) {
    Chance chance(seed);
    const float brightness = 1 - part.Variation * chance.Between(0, 2);
    const float warmth = part.Variation * chance.Between(-0.35f, 0.35f);
    shade_ = brightness * Vector3(1 + warmth, 1, 1 - warmth);
    solid_ = JoinRings(part, detail, chance);
    corners_.resize(solid_.Corners.size());
    const auto [lowest, highest] = std::ranges::minmax(solid_.Corners, {}, [](Vector3 corner) { return corner.y; });
    top_ = highest.y;
    height_ = std::max(highest.y - lowest.y, 0.001f);
    origin_ = Vector3(part.ToModel[3]);
    for (const Vector3 corner : solid_.Corners) reach_ = std::max(reach_, glm::distance(corner, origin_));
  }

  void Append() {
    std::vector<Vector3> normals;
    for (const Solid::Triangle& triangle : solid_.Triangles) normals.push_back(NoteFace(triangle));
    for (size_t i = 0; i < normals.size(); ++i) {
      if (IsNearlyZero(normals[i])) continue;
      for (const uint32_t corner : solid_.Triangles[i]) mesh_.Indices.push_back(GetVertex(corner, normals[i]));
    }
  }

 private:
  struct Face {
    Vector3 Normal;
    float Angle;  // at the corner; as a weight, it makes normals independent of how faces are cut into triangles
  };
  struct Corner {
    std::vector<Face> Faces;
    std::vector<uint32_t> Vertices;
  };

  /// Returns its normal.
  Vector3 NoteFace(const Solid::Triangle& triangle) {
    const auto edge = [&](size_t from, size_t steps) {
      return Normalized(solid_.Corners[triangle[(from + steps) % 3]] - solid_.Corners[triangle[from]]);
    };
    const Vector3 normal = Normalized(glm::cross(edge(0, 1), edge(0, 2)));
    for (size_t i = 0; i < 3; ++i) corners_[triangle[i]].Faces.push_back({normal, Angle(edge(i, 1), edge(i, 2))});
    return normal;
  }

  Vector3 AverageNormals(const Corner& corner, Vector3 faceNormal, float minCosine) const {
    Vector3 sum(0);
    for (const Face& face : corner.Faces) {
      if (glm::dot(face.Normal, faceNormal) >= minCosine) sum += face.Normal * face.Angle;
    }
    return IsNearlyZero(sum) ? faceNormal : glm::normalize(sum);
  }

  uint32_t GetVertex(uint32_t cornerIndex, Vector3 faceNormal) {
    Corner& corner = corners_[cornerIndex];
    const Vector3 position = solid_.Corners[cornerIndex];
    const bool isGrass = part_.Shades == ModelPart::Shading::Up;
    const Vector3 normal = isGrass ? WORLD_UP : AverageNormals(corner, faceNormal, creaseCosine_);
    const Paint& paint = faceNormal.y >= TOP_FACING ? part_.Top : part_.Sides;
    const float darkening = part_.Glow > 0 ? 0 : FOOT_DARKENING * (top_ - position.y) / height_;
    const Vector3 rgb = paint.Rgb * shade_ * (1 - darkening);
    const Color32 color = ToColor32({rgb.r, rgb.g, rgb.b, paint.IsTeam ? 1.0f : 0.0f});
    for (const uint32_t vertex : corner.Vertices) {
      if (mesh_.Colors[vertex] == color && glm::dot(mesh_.Normals[vertex], normal) > 0.999f) return vertex;
    }

    corner.Vertices.push_back(static_cast<uint32_t>(mesh_.Positions.size()));
    mesh_.Positions.push_back(position);
    mesh_.Normals.push_back(normal);
    // All vertices of a corner push the outline the same way, or it would tear at the creases.
    mesh_.Tangents.emplace_back(part_.HasOutline ? AverageNormals(corner, faceNormal, -2) : Vector3(0), 0);
    mesh_.Colors.push_back(color);
    const float sway = part_.Sway * glm::distance(position, origin_) / reach_;
    mesh_.Uv0.emplace_back(1, part_.Glow, paint.IsMetal ? 1 : sway, 0);
    mesh_.Bones.push_back(part_.Bone);
    return corner.Vertices.back();
  }

  const ModelPart& part_;
  float creaseCosine_;
  MeshData& mesh_;
  Solid solid_;
  std::vector<Corner> corners_;
  Vector3 shade_;
  float top_;
  float height_;
  Vector3 origin_;
  float reach_ = 0.001f;
};

}  // namespace

MeshData MeshParts(std::span<const ModelPart> parts, Detail detail) {
  MeshData mesh;
  std::vector<bool> takesShade;
  for (uint32_t i = 0; i < parts.size(); ++i) {
    if (parts[i].Only.value_or(detail) != detail) continue;
    // With a seed for each part, it varies in the same way at both levels of detail.
    SolidPainter(parts[i], detail, i, &mesh).Append();
    takesShade.resize(mesh.Positions.size(), parts[i].Glow == 0 && parts[i].Shades != ModelPart::Shading::Up);
  }

  Occlusion occlusion(mesh.Measure());
  for (size_t i = 0; i < mesh.Indices.size(); i += 3) {
    const auto corner = [&](size_t offset) { return mesh.Positions[mesh.Indices[i + offset]]; };
    if (takesShade[mesh.Indices[i]]) occlusion.AddTriangle(corner(0), corner(1), corner(2));
  }
  for (size_t i = 0; i < mesh.Positions.size(); ++i) {
    if (takesShade[i]) mesh.Uv0[i].x = occlusion.GetLight(mesh.Positions[i], mesh.Normals[i]);
  }
  return mesh;
}

}  // namespace game
