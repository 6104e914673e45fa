/*
 * Keeps one mesh for its subclasses, which is made on the first rebuild and emptied on later ones.
 */
#include "engine/effects/effect_renderer.h"

namespace game {

Bounds EffectRenderer::WorldBounds() const { return {GetTransform().Position(), GetTransform().Position()}; }

MeshData& EffectRenderer::RebuildMesh() {
  if (!mesh_) mesh_ = CreateAsset<Mesh>();
  MeshData& data = mesh_->Edit();
  data.Clear();
  return data;
}

}  // namespace game
