/*
 * Shows around a preview what it would reach from its current place: a circle that grows to the
 * effect's radius, highlights and arrows on the entities it would target, or an attack range. The
 * circles are worked out from the blueprint entity and the object's position at every draw, so
 * they follow the preview with no stored state. The targets are searched in the late frame and
 * kept in a map of ids and start times, which the drawing step reads, looking each id up in the
 * view again.
 */
#include "client/battle/previews/area_previewers.h"

#include <algorithm>
#include <cmath>

#include "client/battle/runner/game_controller.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/game_view_extensions.h"
#include "client/battle/view/highlight.h"
#include "client/toolkit/fixed_conversions.h"
#include "engine/assets/codecs.h"
#include "engine/assets/fields.h"
#include "engine/core/clock.h"
#include "engine/effects/gl_utils.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/material.h"
#include "engine/math/scalars.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "simulation/combat/area_targetter_component.h"
#include "simulation/combat/capabilities.h"
#include "simulation/combat/health_component.h"
#include "simulation/entities/entity.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/game_model.h"

namespace game {

void AreaEffectPreviewer::Describe(Fields& fields) {
  fields.Add("rangeMaterial", rangeMaterial_);
  fields.Add("areaColor", areaColor_);
  aimIndicator_.Describe(fields);
}

// At a speed of 5 per second the circle is full after 0.2 seconds. Unscaled time keeps that pace
// when the game runs slower or faster.
void AreaEffectPreviewer::OnFrame() {
  animProgress_ = MoveTowards(animProgress_, 1, Time().UnscaledDeltaTime() * ANIMATE_IN_SPEED);
}

void AreaEffectPreviewer::OnPostRender() {
  if (!InventoryEntity() || !ViewItem()) return;
  const Vector3 position = GetTransform().Position();
  const auto radius = static_cast<float>(GetEffectRadius(InventoryEntity(), Level()));
  DrawGroundCircle(rangeMaterial_, position + WORLD_UP * 0.1f, radius * animProgress_, areaColor_, 8);
  if (aimIndicator_.Show && FactionID() == ViewItem()->View().LocalPlayerID()) {
    aimIndicator_.Draw(position, animProgress_);
  }
}

void AreaTargetterPreviewer::Arrow::Describe(Fields& fields) {
  fields.Add("positionCurve", PositionCurve);
  fields.Add("alphaCurve", AlphaCurve);
  fields.Add("size", Size);
}

void AreaTargetterPreviewer::Describe(Fields& fields) {
  fields.Add("arrowMaterial", arrowMaterial_);
  fields.Add("arrows", arrows_);
  fields.Add("arrowAspect", arrowAspect_);
  fields.Add("arrowColor", arrowColor_);
  fields.Add("showOnNonLocalFaction", showOnNonLocalFaction_);
}

// Asks the blueprint's own targetter what it would pick at the graphic's position, so the preview
// follows the component's rule instead of repeating it. The list stays empty without a blueprint,
// view item, targetter or known faction, and for another player's preview unless
// `showOnNonLocalFaction_` is set.
std::vector<std::string> AreaTargetterPreviewer::FindTargets() const {
  std::vector<std::string> ids;
  if (!InventoryEntity() || !ViewItem()) return ids;
  const GameView& view = ViewItem()->View();
  const auto* targetter = InventoryEntity()->TryGetComponent<AreaTargetterComponent>();
  if (!targetter || (FactionID() != view.LocalPlayerID() && !showOnNonLocalFaction_)) return ids;

  const Fixed3 position = ToFixed3(GetTransform().Position());
  // Entities are touched only inside the callback. Their ids are copied out, so that no pointer
  // into the model outlives it.
  view.GameController().ExecuteOnModel([&](GameModel& model) {
    const Faction* faction = model.FactionManager()->GetFaction(FactionID());
    if (!faction) return;
    for (const Entity* target :
         targetter->GetTargets(*model.PhysicsSystem(), position, targetter->GetRadius(Level()), *faction)) {
      ids.push_back(target->UID());
    }
  });
  return ids;
}

void AreaTargetterPreviewer::OnLateFrame() {
  const std::vector<std::string> targets = FindTargets();
  // A target that left loses its start time, so if it comes back its arrows begin at phase 0
  // again.
  std::erase_if(targetTimestamps_, [&](const auto& entry) { return std::ranges::count(targets, entry.first) == 0; });
  // `ViewItem()` needs no check in the loop, because `FindTargets` returns nothing without one.
  for (const std::string& id : targets) {
    const GameViewItem* item = ViewItem()->View().GetViewItem(id);
    if (!item) continue;
    // Keeps the time of a known target; overwriting it in each frame would hold the arrows at the
    // start of their curves.
    targetTimestamps_.try_emplace(id, Time().RealTime());
    if (const Ref<SceneObject> graphic = GetEntitySceneObject(*item)) {
      // Friend or foe is relative to the previewed item's faction, not to the local player.
      const bool isFriend = GetEntityFaction(*item) == FactionID();
      HighlightExtensions::Highlight(*graphic, isFriend ? Highlight::Type::Positive : Highlight::Type::Negative, 1);
    }
  }
}

void AreaTargetterPreviewer::OnPostRender() {
  const Ref<Camera> camera = Camera::Main();
  if (!camera || !arrowMaterial_ || !ViewItem()) return;
  // Reverses the view direction and drops its height, so that the arrows stand upright however
  // steeply the camera looks down: (0.6, -0.8, 0) becomes (-0.6, 0, 0).
  const Vector3 toCamera = camera->GetTransform().Forward() * Vector3(-1, 0, -1);
  for (const auto& [id, since] : targetTimestamps_) {
    const GameViewItem* item = ViewItem()->View().GetViewItem(id);
    if (!item) continue;
    const auto* health = item->GetComponent<HealthComponent>();
    const Vector3 top =
        GetEntityPosition(*item) + WORLD_UP * (health ? static_cast<float>(health->HealthBarOffset()) : 0);
    // The fraction of the current cycle: 2.25 seconds after the entity became a target, at speed
    // 1, the phase is 0.25.
    const auto phase = static_cast<float>(std::fmod((Time().RealTime() - since) * ARROW_ANIM_SPEED, 1));
    for (const Arrow& arrow : arrows_) {
      GLUtils::DrawQuad(top + WORLD_UP * arrow.PositionCurve.Evaluate(phase), toCamera,
                        {arrow.Size * arrowAspect_, arrow.Size},
                        arrowColor_ * Color{1, 1, 1, arrow.AlphaCurve.Evaluate(phase)}, *arrowMaterial_);
    }
  }
}

void TriggerAreaPreviewVisualizer::Describe(Fields& fields) { fields.Add("material", material_); }

void TriggerAreaPreviewVisualizer::OnPostRender() {
  if (!InventoryEntity()) return;
  const auto range = static_cast<float>(GetAttackRange(InventoryEntity()));
  DrawGroundCircle(material_, GetTransform().Position() + WORLD_UP * 0.5f, range, WHITE);
}

}  // namespace game
