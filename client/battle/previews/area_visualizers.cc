/*
 * Passes the targets and radius of an entity's area targetter to the components on its graphic,
 * which draw a circle or leave effects. The interpolator hands each value to its list of
 * visualizers, and these keep what they need for their own frame and draw callbacks. A circle
 * moves its alpha towards a target alpha in each frame, so that fading out takes no more than a
 * new target.
 */
#include "client/battle/previews/area_visualizers.h"

#include "client/battle/previews/ground_shapes.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/game_view_extensions.h"
#include "client/battle/view/graphics_interpolator.h"
#include "engine/assets/codecs.h"
#include "engine/assets/fields.h"
#include "engine/core/clock.h"
#include "engine/graphics/material.h"
#include "engine/math/scalars.h"
#include "engine/scene/instantiate.h"
#include "engine/scene/transform.h"
#include "simulation/navigation/target_components.h"

namespace game {

AreaTargetterInterpolator::AreaTargetterInterpolator(GameView& view, GameViewItem& viewItem)
    : BaseInterpolator(view, viewItem),
      visualizers_(*this, viewItem.GetInterpolator<GraphicsInterpolator>(), Inactive::Skip) {}

void AreaTargetterInterpolator::SetValue(const AreaTargetterComponent& value) {
  visualizers_.ForEach(
      [&](IAreaTargetterVisualizer& visualizer) { visualizer.SetData(value.Targets(), value.CachedRadius()); });
}

void FadingCircle::Describe(Fields& fields) {
  fields.Add("material", material_);
  fields.Add("color", color_);
  fields.Add("alphaFadeSpeed", alphaFadeSpeed_);
}

// Covers a share of the remaining gap, so the fade starts fast and slows down: at speed 1 and
// steps of 0.1 seconds, alpha goes 0, 0.1, 0.19.
void FadingCircle::OnFrame() { alpha_ = Lerp(alpha_, targetAlpha_, Time().DeltaTime() * alphaFadeSpeed_); }

void FadingCircle::DrawCircle(Fixed radius) const {
  DrawGroundCircle(material_, GetTransform().Position() + WORLD_UP * 0.5f, static_cast<float>(radius),
                   color_ * Color{1, 1, 1, alpha_});
}

void AreaTargetterRadiusVisualizer::Describe(Fields& fields) {
  FadingCircle::Describe(fields);
  fields.Add("targetTransform", targetTransform_);
}

// The base runs first, so that the scale uses this frame's alpha. A radius of 6 at alpha 0.5 gives
// a scale of 3.
void AreaTargetterRadiusVisualizer::OnFrame() {
  FadingCircle::OnFrame();
  if (targetTransform_) targetTransform_->SetLocalScale(Vector3(static_cast<float>(radius_) * alpha_));
}

// Looks for the taunt at every draw, so the circle vanishes at once, without a fade, when the unit
// dies or the component is gone.
void TauntRadiusVisualizer::OnPostRender() {
  if (!ViewItem() || IsDead(*ViewItem())) return;
  if (const auto* taunt = ViewItem()->GetComponent<TauntComponent>()) DrawCircle(taunt->Range());
}

void AreaTargetterTargetsVisualizer::Describe(Fields& fields) { fields.Add("effectTemplate", effectTemplate_); }

void AreaTargetterTargetsVisualizer::SetData(std::span<const std::string> targets, Fixed) {
  if (!effectTemplate_ || !ViewItem()) return;
  const GameView& view = ViewItem()->View();
  for (const std::string& id : targets) {
    // Ids are never removed, so a target that leaves and returns gets no second effect.
    if (!alreadySpawnedTargets_.insert(id).second) continue;
    // In the view's container, so that it goes with the match.
    Instantiate(*effectTemplate_, GetEntityPosition(view, id), NO_ROTATION, view.Container());
  }
}

}  // namespace game
