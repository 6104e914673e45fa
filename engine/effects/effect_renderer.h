#pragma once

#include "engine/graphics/renderer.h"

namespace game {

/// The base of the renderers that build a mesh in the world's space for each camera.
class EffectRenderer : public Renderer {
 public:
  /// Only its object's position. Sparks and trails don't make the unit that carries them any bigger.
  Bounds WorldBounds() const final;
  /// The mesh for the last camera that saw it, or null.
  const Mesh* BuiltMesh() const { return mesh_.get(); }

 protected:
  /// Empties the mesh, to be filled again.
  MeshData& RebuildMesh();
  void AddBuiltMesh(DrawList& list, Vector3 center) const { AddMesh(list, *mesh_, Matrix4(1), center); }

 private:
  Owned<Mesh> mesh_;
};

}  // namespace game
