/*
 * Gives previews their simple shapes. The circle and the aim column set a material pass and draw
 * at once, while GroundQuad adds a shared mesh to the renderer's draw list under its own
 * transform.
 */
#include "client/battle/previews/ground_shapes.h"

#include "client/battle/effects/material_utils.h"
#include "engine/assets/codecs.h"
#include "engine/assets/fields.h"
#include "engine/effects/gl_utils.h"
#include "engine/effects/immediate_drawing.h"
#include "engine/graphics/material.h"
#include "engine/models/model_resources.h"
#include "engine/scene/transform.h"

namespace game {

void DrawGroundCircle(const Ref<Material>& material, Vector3 center, float radius, Color color, int corners) {
  if (!material || radius <= 0) return;
  ImmediateDrawing::Current().SetPass(*material);
  GLUtils::DrawFilledCircle(center, WORLD_UP, radius, color, corners);
}

void AimIndicator::Describe(Fields& fields) {
  fields.Add("showAimIndicator", Show);
  fields.Add("aimIndicatorMaterial", Look);
  fields.Add("aimIndicatorFootMaterial", FootLook);
  fields.Add("aimIndicatorFootRadius", FootRadius);
  fields.Add("aimIndicatorWidth", Width);
  fields.Add("aimIndicatorHeight", Height);
  fields.Add("aimIndicatorBottomColor", BottomColor);
  fields.Add("aimIndicatorTopColor", TopColor);
}

void AimIndicator::Draw(Vector3 position, float opacity) const {
  // White with this alpha scales only the opacity: at 0.5, a bottom alpha of 0.5 becomes 0.25.
  const Color fade{1, 1, 1, opacity};
  // Raised a little, so that it doesn't coincide with a ground at the aim point's height. It sets
  // its own pass, so the column's pass has to come after it.
  DrawGroundCircle(FootLook, position + WORLD_UP * 0.15f, FootRadius, BottomColor * fade, 8);
  ImmediateDrawing::Current().SetPass(Look ? *Look : MaterialUtils::BlendMaterial());
  GLUtils::DrawCilinder(position, WORLD_UP, Height, Width, TopColor * fade, BottomColor * fade, 10);
}

// Uses the same mesh and matrix as AddDrawCalls; change both together, or the bounds no longer fit
// what is drawn.
Bounds GroundQuad::WorldBounds() const {
  return TransformBounds(GetTransform().LocalToWorld(), ModelResources::Current().BlobMesh().GetBounds());
}

void GroundQuad::AddDrawCalls(DrawList& list) {
  AddMesh(list, ModelResources::Current().BlobMesh(), GetTransform().LocalToWorld(), GetTransform().Position());
}

}  // namespace game
