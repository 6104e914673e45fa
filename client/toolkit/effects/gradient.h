#pragma once

#include "engine/canvas/mesh_modifier.h"
#include "engine/text/text_style.h"

//     Image: {}
//     Gradient: {topLeft: "#FFF0B0", topRight: "#FFF0B0", bottomLeft: "#F5901A", bottomRight: "#F5901A"}
//
// `uRange: [0.5, 1]` and `vRange` show only a part of the gradient.

namespace game {

/// Replaces the colours of the graphic beside it, opacity included, with a blend of four corner colours.
class Gradient : public MeshModifier {
 public:
  void Describe(Fields& fields) override;
  void ModifyMesh(CanvasMesh& mesh) override;

  const CornerColors& Corners() const { return corners_; }
  void SetCorners(const CornerColors& corners);
  void SetGradient(const TextGradient& gradient) { SetCorners(gradient.Colors); }

  /// The least and the greatest place in the gradient that the mesh shows, from left to right and from bottom to top.
  Vector2 URange() const { return uRange_; }
  Vector2 VRange() const { return vRange_; }
  void SetRanges(Vector2 uRange, Vector2 vRange);

 private:
  CornerColors corners_{WHITE, WHITE, {0, 0, 0, 1}, {0, 0, 0, 1}};
  Vector2 uRange_{0, 1};
  Vector2 vRange_{0, 1};
};

}  // namespace game
