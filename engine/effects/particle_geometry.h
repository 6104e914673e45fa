#pragma once

#include <span>

#include "engine/effects/particle_settings.h"
#include "engine/graphics/draw_list.h"
#include "engine/graphics/mesh.h"

namespace game {

class Camera;

/// The one factor by which a matrix scales particles: that of its shortest axis. So a beam that is stretched along one
/// axis spreads its particles without enlarging them.
float GetParticleScale(const Matrix4& matrix);

/// Turns live particles into triangles in the world's space. It refers to its arguments, and is made for one use.
class ParticleGeometry {
 public:
  /// `toWorld` leads from the particles' space into the world.
  ParticleGeometry(std::span<const Particle> particles, const ParticleSettings& settings, const Matrix4& toWorld);

  /// A box that holds all of them, from whichever side they are seen. There must be at least one.
  Bounds Measure() const;
  /// Adds them to a mesh, in their order.
  void Build(const Camera& camera, MeshData* mesh) const;
  /// Adds solids as copies of one mesh, for shaders/solid_effect.shader. Returns false for sprites.
  bool AddInstances(DrawList& list, const Material& material, const Bounds& bounds) const;

 private:
  /// Half the edges of a particle's sprite.
  struct SpriteAxes {
    Vector3 Right;
    Vector3 Up;
  };

  Vector3 GetPosition(const Particle& particle) const { return toWorld_ * Vector4(particle.Position, 1); }
  float GetRadius(const Particle& particle) const { return settings_.CurrentSize(particle) * scale_ / 2; }
  SpriteAxes GetSpriteAxes(const Particle& particle, const glm::mat3& cameraAxes) const;
  /// The axes of a solid, of length 1.
  glm::mat3 GetSolidAxes(const Particle& particle) const;
  void BuildSprites(const Camera& camera, MeshData* mesh) const;
  void BuildSolids(const MeshData& solid, MeshData* mesh) const;

  std::span<const Particle> particles_;
  const ParticleSettings& settings_;
  Matrix4 toWorld_;
  glm::mat3 spaceAxes_;  // of length 1
  float scale_;
};

}  // namespace game
