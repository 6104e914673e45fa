#pragma once

#include "engine/canvas/graphic.h"

namespace game {

/// The base of components that change the mesh of the graphic beside them, whenever that is made. The enabled ones work
/// one after another, in the order of the components.
class MeshModifier : public SceneComponent {
 public:
  void OnFieldsAnimated() override { SetDirty(); }

  virtual void ModifyMesh(CanvasMesh& mesh) = 0;
  /// Has the graphic's mesh made again. Does nothing without a graphic.
  void SetDirty() {
    if (const Ref<Graphic> graphic = GetComponent<Graphic>()) graphic->SetVerticesDirty();
  }

 protected:
  // A class that overrides these calls them too.
  void OnEnabled() override { SetDirty(); }
  void OnDisabled() override { SetDirty(); }
};

}  // namespace game
