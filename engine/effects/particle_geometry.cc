#include "engine/effects/particle_geometry.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <numbers>
#include <vector>

#include "engine/app/app.h"
#include "engine/graphics/camera.h"
#include "engine/math/vector_math.h"
#include "engine/scene/transform.h"

namespace game {
namespace {

using Figure = ParticleSettings::Figure;

/// Twenty triangles between twelve points at distance 1.
MeshData MakeIcosahedron() {
  constexpr float PHI = std::numbers::phi_v<float>;
  MeshData solid;
  solid.Positions = {{-1, PHI, 0},  {1, PHI, 0},  {-1, -PHI, 0}, {1, -PHI, 0}, {0, -1, PHI},  {0, 1, PHI},
                     {0, -1, -PHI}, {0, 1, -PHI}, {PHI, 0, -1},  {PHI, 0, 1},  {-PHI, 0, -1}, {-PHI, 0, 1}};
  for (Vector3& position : solid.Positions) position = glm::normalize(position);
  solid.Indices = {0, 11, 5, 0, 5, 1, 0, 1, 7, 0, 7, 10, 0, 10, 11, 1, 5, 9, 5, 11, 4,  11, 10, 2,  10, 7, 6, 7, 1, 8,
                   3, 9,  4, 3, 4, 2, 3, 2, 6, 3, 6, 8,  3, 8,  9,  4, 9, 5, 2, 4,  11, 6,  2,  10, 8,  6, 7, 9, 8, 1};
  return solid;
}

/// An icosahedron with each triangle divided into four, and smooth normals.
MeshData MakeParticleBall() {
  const MeshData coarse = MakeIcosahedron();
  MeshData ball;
  std::vector<Vector3>& points = ball.Positions = coarse.Positions;
  const auto between = [&](uint32_t a, uint32_t b) {
    const Vector3 point = glm::normalize(points[a] + points[b]);
    const auto index = static_cast<uint32_t>(std::ranges::find(points, point) - points.begin());
    if (index == points.size()) points.push_back(point);
    return index;
  };
  for (size_t i = 0; i < coarse.Indices.size(); i += 3) {
    const uint32_t a = coarse.Indices[i], b = coarse.Indices[i + 1], c = coarse.Indices[i + 2];
    const uint32_t ab = between(a, b), bc = between(b, c), ca = between(c, a);
    ball.Indices.insert(ball.Indices.end(), {a, ab, ca, b, bc, ab, c, ca, bc, ab, bc, ca});
  }
  ball.Normals = points;
  return ball;
}

/// A crooked block with flat faces.
MeshData MakeParticleDebris() {
  constexpr Vector3 CORNERS[] = {{-0.7f, -0.5f, -0.5f}, {0.7f, -0.4f, -0.55f}, {-0.5f, 0.5f, -0.45f},
                                 {0.45f, 0.35f, -0.4f}, {-0.6f, -0.5f, 0.6f},  {0.65f, -0.45f, 0.4f},
                                 {-0.45f, 0.55f, 0.4f}, {0.4f, 0.4f, 0.3f}};
  constexpr std::array<int, 4> FACES[] = {{0, 2, 3, 1}, {4, 5, 7, 6}, {0, 4, 6, 2},
                                          {1, 3, 7, 5}, {0, 1, 5, 4}, {2, 6, 7, 3}};
  MeshData debris;
  for (const std::array<int, 4>& face : FACES) {
    const auto first = static_cast<uint32_t>(debris.Positions.size());
    for (const int corner : face) debris.Positions.push_back(CORNERS[corner]);
    for (const uint32_t corner : {0u, 1u, 2u, 2u, 3u, 0u}) debris.Indices.push_back(first + corner);
  }
  debris.RecalculateNormals();
  return debris;
}

/// The solids of one `App`, for all particles.
struct ParticleSolids {
  ParticleSolids() {
    Ball->Edit() = MakeParticleBall();
    Debris->Edit() = MakeParticleDebris();
  }

  /// Null for a figure that is flat.
  static const Mesh* Find(Figure figure) {
    if (figure != Figure::Ball && figure != Figure::Debris) return nullptr;
    const auto& solids = App::Current().Global<ParticleSolids>();
    return figure == Figure::Ball ? solids.Ball.get() : solids.Debris.get();
  }

  Owned<Mesh> Ball = CreateAsset<Mesh>();
  Owned<Mesh> Debris = CreateAsset<Mesh>();
};

Quaternion GetParticleRotation(const Particle& particle) {
  if (particle.Angle == 0) return particle.Orientation;
  return particle.Orientation * glm::angleAxis(glm::radians(particle.Angle), particle.Axis);
}

}  // namespace

float GetParticleScale(const Matrix4& matrix) {
  return std::min({glm::length(matrix[0]), glm::length(matrix[1]), glm::length(matrix[2])});
}

ParticleGeometry::ParticleGeometry(std::span<const Particle> particles, const ParticleSettings& settings,
                                   const Matrix4& toWorld)
    : particles_(particles),
      settings_(settings),
      toWorld_(toWorld),
      spaceAxes_(Normalized(Vector3(toWorld[0])), Normalized(Vector3(toWorld[1])), Normalized(Vector3(toWorld[2]))),
      scale_(GetParticleScale(toWorld)) {
  // In a mirrored space, solids would be turned inside out.
  if (glm::determinant(spaceAxes_) < 0) spaceAxes_[0] = -spaceAxes_[0];
}

Bounds ParticleGeometry::Measure() const {
  const float halfStretch = settings_.DrawnAs == Figure::Stretched ? settings_.Stretch / 2 : 0;
  Bounds centers{particles_[0].Position, particles_[0].Position};
  float largest = 0;
  for (const Particle& particle : particles_) {
    const Vector3 reach = glm::abs(particle.Velocity * halfStretch);
    centers = Encapsulate(centers, {particle.Position - reach, particle.Position + reach});
    largest = std::max(largest, GetRadius(particle));
  }
  const Bounds bounds = TransformBounds(toWorld_, centers);
  const float toCorner = largest * std::numbers::sqrt2_v<float>;
  return {bounds.Min - toCorner, bounds.Max + toCorner};
}

void ParticleGeometry::Build(const Camera& camera, MeshData* mesh) const {
  const Mesh* solid = ParticleSolids::Find(settings_.DrawnAs);
  solid ? BuildSolids(solid->Data(), mesh) : BuildSprites(camera, mesh);
}

bool ParticleGeometry::AddInstances(DrawList& list, const Material& material, const Bounds& bounds) const {
  const Mesh* solid = ParticleSolids::Find(settings_.DrawnAs);
  if (!solid) return false;
  constexpr size_t VALUES = 4, MOST = DrawList::MAX_INSTANCE_VALUES / VALUES;
  for (auto left = particles_; !left.empty(); left = left.subspan(std::min(left.size(), MOST))) {
    const auto drawn = left.first(std::min(left.size(), MOST));
    auto value = list.AddInstances(*solid, material, bounds, VALUES, drawn.size()).begin();
    for (const Particle& particle : drawn) {
      Matrix4 toWorld(GetSolidAxes(particle) * GetRadius(particle));
      toWorld[3] = {GetPosition(particle), 1};
      const Matrix4 rows = glm::transpose(toWorld);
      const Color color = settings_.CurrentColor(particle);
      for (const Vector4 each : {rows[0], rows[1], rows[2], {color.r, color.g, color.b, color.a}}) *value++ = each;
    }
  }
  return true;
}

glm::mat3 ParticleGeometry::GetSolidAxes(const Particle& particle) const {
  return spaceAxes_ * glm::mat3_cast(GetParticleRotation(particle));
}

ParticleGeometry::SpriteAxes ParticleGeometry::GetSpriteAxes(const Particle& particle,
                                                             const glm::mat3& cameraAxes) const {
  const float radius = GetRadius(particle);
  if (settings_.DrawnAs == Figure::Stretched) {
    const Vector3 velocity = glm::mat3(toWorld_) * particle.Velocity;
    const Vector3 seen = velocity - cameraAxes[2] * glm::dot(velocity, cameraAxes[2]);
    const Vector3 along = IsNearlyZero(seen) ? cameraAxes[1] : glm::normalize(seen);
    return {glm::cross(along, cameraAxes[2]) * radius, along * radius + seen * (settings_.Stretch / 2)};
  }
  const glm::mat3 turned = glm::mat3_cast(GetParticleRotation(particle));
  if (settings_.DrawnAs == Figure::Flat) return {spaceAxes_ * turned[0] * radius, spaceAxes_ * turned[2] * radius};
  return {cameraAxes * turned[0] * radius, cameraAxes * turned[1] * radius};
}

void ParticleGeometry::BuildSprites(const Camera& camera, MeshData* mesh) const {
  constexpr Vector2 CORNERS[] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
  const glm::mat3 cameraAxes = glm::mat3_cast(camera.GetTransform().Rotation());
  auto vertex = static_cast<uint32_t>(mesh->Positions.size());
  const size_t vertexCount = vertex + particles_.size() * 4;
  mesh->Positions.resize(vertexCount);
  mesh->Colors.resize(vertexCount);
  mesh->Uv0.resize(vertexCount);
  auto index = mesh->Indices.insert(mesh->Indices.end(), particles_.size() * 6, 0);
  for (const Particle& particle : particles_) {
    const Vector3 center = GetPosition(particle);
    const SpriteAxes axes = GetSpriteAxes(particle, cameraAxes);
    const Color32 color = ToColor32(settings_.CurrentColor(particle));
    for (const uint32_t corner : {0u, 1u, 2u, 2u, 3u, 0u}) *index++ = vertex + corner;
    for (const Vector2 corner : CORNERS) {
      mesh->Positions[vertex] = center + axes.Right * corner.x + axes.Up * corner.y;
      mesh->Colors[vertex] = color;
      mesh->Uv0[vertex++] = {corner * 0.5f + 0.5f, 0, 0};
    }
  }
}

void ParticleGeometry::BuildSolids(const MeshData& solid, MeshData* mesh) const {
  auto vertex = static_cast<uint32_t>(mesh->Positions.size());
  const size_t vertexCount = vertex + particles_.size() * solid.Positions.size();
  mesh->Positions.resize(vertexCount);
  mesh->Normals.resize(vertexCount);
  mesh->Colors.resize(vertexCount);
  auto index = mesh->Indices.insert(mesh->Indices.end(), particles_.size() * solid.Indices.size(), 0);
  for (const Particle& particle : particles_) {
    const Vector3 center = GetPosition(particle);
    const glm::mat3 axes = GetSolidAxes(particle);
    const glm::mat3 scaledAxes = axes * GetRadius(particle);
    const Color32 color = ToColor32(settings_.CurrentColor(particle));
    index = std::ranges::transform(solid.Indices, index, [vertex](uint32_t corner) { return vertex + corner; }).out;
    for (size_t i = 0; i < solid.Positions.size(); ++i, ++vertex) {
      mesh->Positions[vertex] = center + scaledAxes * solid.Positions[i];
      mesh->Normals[vertex] = axes * solid.Normals[i];
      mesh->Colors[vertex] = color;
    }
  }
}

}  // namespace game
