#pragma once

#include "engine/canvas/mesh_modifier.h"

//     MultiplyColor: {color: "#FF8080"}

namespace game {

/// Tints the mesh of the graphic beside it, as the modifiers before it have left it.
class MultiplyColor final : public MeshModifier {
 public:
  void Describe(Fields& fields) override;
  void ModifyMesh(CanvasMesh& mesh) override;

  Color GetColor() const { return color_; }
  void SetColor(Color color);

 private:
  Color color_ = WHITE;
};

}  // namespace game
