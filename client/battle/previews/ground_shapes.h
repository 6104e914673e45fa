#pragma once

#include "engine/core/object.h"
#include "engine/graphics/renderer.h"
#include "engine/math/color.h"
#include "engine/math/vectors.h"

namespace game {

// Shapes that several previews draw.

class Material;

/// Draws nothing without a material or a radius.
void DrawGroundCircle(const Ref<Material>& material, Vector3 center, float radius, Color color, int corners = 35);

/// A column of light that stands on the aim point. Its fields are written among those of its component.
struct AimIndicator {
  void Describe(Fields& fields);
  void Draw(Vector3 position, float opacity = 1) const;

  bool Show = true;
  /// Without one, it is a plain tube.
  Ref<Material> Look;
  /// For a mark on the ground around its foot, which is optional.
  Ref<Material> FootLook;
  float FootRadius = 2;
  float Width = 0.75f;
  float Height = 30;
  Color BottomColor{1, 1, 1, 0.5f};
  Color TopColor{1, 1, 1, 0};
};

/// A flat square that reaches 1 to each side of its object. Its material's shader paints the shape.
///
///     GroundQuad: {material: battle/previews/materials/pedestal.yaml}
class GroundQuad final : public Renderer {
 public:
  Bounds WorldBounds() const override;
  void AddDrawCalls(DrawList& list) override;
};

}  // namespace game
