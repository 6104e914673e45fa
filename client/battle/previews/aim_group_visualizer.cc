/*
 * Draws the marks of an aim group on the ground. UpdateVisuals stores the latest state and turns
 * the member ids into engines, and OnPostRender draws from what was stored. An unselected group of
 * the local player gets rings, a selected one gets its range and possibly the aim indicator, and
 * links between members in pairing distance are drawn in either case. The previewer at the end
 * reuses the link drawing to connect a card's entity with the engines it can pair with.
 */
#include "client/battle/previews/aim_group_visualizer.h"

#include "base/log.h"
#include "client/battle/previews/zoziz_engine_interpolator.h"
#include "client/battle/previews/zoziz_engine_preview_interpolator.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/transform_interpolator.h"
#include "client/toolkit/fixed_conversions.h"
#include "engine/assets/codecs.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio_asset.h"
#include "engine/audio/audio_manager.h"
#include "engine/effects/gl_utils.h"
#include "engine/effects/immediate_drawing.h"
#include "engine/graphics/material.h"
#include "engine/math/rotations.h"
#include "engine/math/vector_math.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

void AimGroupVisualizer::Describe(Fields& fields) {
  fields.Add("ringMaterial", ringMaterial_);
  fields.Add("rangeMaterial", rangeMaterial_);
  fields.Add("rangeStartColor", rangeStartColor_);
  fields.Add("rangeEndColor", rangeEndColor_);
  fields.Add("groupLinkLineMaterial", groupLinkLineMaterial_);
  fields.Add("groupLinkArrowMaterial", groupLinkArrowMaterial_);
  aimIndicator_.Describe(fields);
  fields.Add("pairingSound", pairingSound_);
}

void AimGroupVisualizer::OnCreated() {
  // DrawRange writes edge sizes that depend on the group, so they go into a copy of its own and
  // leave the shared material unchanged.
  if (rangeMaterial_) rangeCopy_ = rangeMaterial_->Copy();
}

void AimGroupVisualizer::UpdateVisuals(const Visuals& visuals) {
  visuals_ = visuals;
  // Only the resolved engines are kept. The ids are read from the argument, so nothing stored here
  // refers to the caller's list after the call.
  visuals_.GroupMembers = {};
  members_.clear();
  for (const std::string& id : visuals.GroupMembers) {
    const GameViewItem* item = ViewItem() ? ViewItem()->View().GetViewItem(id) : nullptr;
    if (auto* engine = item ? item->TryGetInterpolator<ZozizEngineInterpolator>() : nullptr) members_.push_back(engine);
  }

  // Counts the ids rather than the engines found, so an engine that is missing from the view does
  // not affect the sound. Growing from 1 to 2 or from 2 to 3 plays it; shrinking from 3 to 2 does
  // not.
  const size_t size = visuals.GroupMembers.size();
  if (size >= 2 && size > groupSize_ && pairingSound_) AudioManager::Play(pairingSound_);
  groupSize_ = size;
}

void AimGroupVisualizer::OnPostRender() {
  if (visuals_.Local && !visuals_.Selected) DrawRings();
  DrawLinks();
  if (!visuals_.Selected) return;
  DrawRange();
  // A single engine gets the indicator only if `Show` is set, a group of two or more in either
  // case.
  if ((aimIndicator_.Show || groupSize_ >= 2) && visuals_.AimTarget) aimIndicator_.Draw(ToVector3(*visuals_.AimTarget));
}

void AimGroupVisualizer::DrawRings() const {
  if (!ringMaterial_) {
    return Log::Error("[BaseAimGroupVisualizer] No 'ringMaterial' has been linked into: {}", Owner().Name());
  }
  ImmediateDrawing::Current().SetPass(*ringMaterial_);
  for (const Ref<ZozizEngineInterpolator>& engine : members_) {
    // An engine may have gone since the last UpdateVisuals.
    if (!engine) continue;
    const auto& transform = engine->ViewItem().GetInterpolator<TransformInterpolator>();
    // The engine's angle, in radians, is relative to the forward direction of its transform.
    const Vector3 direction = glm::angleAxis(static_cast<float>(engine->Angle()), WORLD_UP) * transform.Forward();
    // The quad lies flat. The marks are stacked at small heights so that they do not flicker
    // through each other: rings and range at 0.1, link lines at 0.15, arrows at 0.2.
    GLUtils::DrawQuad(transform.Position() + WORLD_UP * 0.1f, LookRotation(WORLD_UP, -direction),
                      Vector2(static_cast<float>(engine->Radius()) * RING_SCALE), WHITE);
  }
}

void AimGroupVisualizer::DrawLinks() const {
  for (size_t i = 0; i < members_.size(); ++i) {
    // Starting after `i` visits each pair once: 0-1, 0-2 and 1-2 for three members.
    for (size_t j = i + 1; j < members_.size(); ++j) {
      const ZozizEngineInterpolator* a = members_[i].Get();
      const ZozizEngineInterpolator* b = members_[j].Get();
      if (!a || !b || !a->IsWithinPairDistance(b->Position(), b->Radius())) continue;
      DrawLink(a->Position(), a->Radius(), b->Position(), b->Radius(), groupLinkLineMaterial_, groupLinkArrowMaterial_);
    }
  }
}

void AimGroupVisualizer::DrawLink(const Fixed3& aPosition, Fixed aRadius, const Fixed3& bPosition, Fixed bRadius,
                                  const Ref<Material>& lineMaterial, const Ref<Material>& arrowMaterial) {
  const Vector3 direction = Normalized(ToVector3(bPosition - aPosition));
  // Two engines at the same place have no direction between them, and get no link.
  if (!lineMaterial || !arrowMaterial || IsNearlyZero(direction)) return;
  // Both ends reach half a unit inside the engine's edge. With centers 10 apart and radii of 2 and
  // 3, the line starts 1.5 from the first center, ends 2.5 before the second, and is 6 long.
  const Vector3 start = ToVector3(aPosition) + direction * static_cast<float>(aRadius - Fixed::Half);
  const Vector3 end = ToVector3(bPosition) - direction * static_cast<float>(bRadius - Fixed::Half);
  GLUtils::DrawQuad((start + end) / 2.0f + WORLD_UP * 0.15f, LookRotation(WORLD_UP, direction),
                    {LINK_LINE_WIDTH, glm::distance(start, end)}, WHITE, *lineMaterial);

  // Lies on the ground at a right angle to the link. Its opposite signs below turn the two arrows
  // half a turn from each other.
  const Vector3 side = glm::cross(direction, WORLD_UP);
  const Vector2 size(LINK_ARROW_WIDTH, LINK_ARROW_HEIGHT);
  GLUtils::DrawQuad(start + WORLD_UP * 0.2f, LookRotation(WORLD_UP, -side), size, WHITE, *arrowMaterial);
  GLUtils::DrawQuad(end + WORLD_UP * 0.2f, LookRotation(WORLD_UP, side), size, WHITE, *arrowMaterial);
}

void AimGroupVisualizer::DrawRange() const {
  const auto minDistance = static_cast<float>(visuals_.MinDistance);
  const auto maxDistance = static_cast<float>(visuals_.MaxDistance);
  // An empty range has no band, and equal distances would make the next line divide by zero.
  if (!rangeCopy_ || maxDistance <= minDistance) return;
  // The edge is a fraction of the band's width, so its thickness in the world stays the same: a
  // band from 10 to 30 divides by 20.
  const float edge = RANGE_EDGE_THICKNESS / (maxDistance - minDistance);
  rangeCopy_->Values().SetFloat("_TopEdgeSize", edge);
  rangeCopy_->Values().SetFloat("_BottomEdgeSize", edge);
  ImmediateDrawing::Current().SetPass(*rangeCopy_);

  // The band begins and ends in the direction of the aim.
  const Vector3 center = GetTransform().Position();
  // The arc runs from -180 to 180 degrees, so its seam is behind the frame. Facing the frame away
  // from the aim brings the seam to the aim's side.
  const Vector3 back = visuals_.AimTarget ? center - ToVector3(*visuals_.AimTarget) : -GetTransform().Forward();
  const ImmediateDrawing::MatrixScope frame(center + WORLD_UP * 0.1f, LookRotation(back));
  GLUtils::DrawArcBand(Vector3(0), WORLD_UP, WORLD_FORWARD, minDistance, -180, 180, rangeStartColor_, maxDistance, -180,
                       180, rangeEndColor_, 5, 20);
}

void ZozizEngineLinkingPreviewer::Describe(Fields& fields) {
  fields.Add("lineMaterial", lineMaterial_);
  fields.Add("arrowMaterial", arrowMaterial_);
}

void ZozizEngineLinkingPreviewer::OnPostRender() {
  if (!InventoryEntity() || !ViewItem()) return;
  // Read anew at each drawing, so the links follow the preview while it is moved.
  const Fixed3 position = ToFixed3(GetTransform().Position());
  for (const PairingPartner& partner :
       FindPairingPartners(ViewItem()->View(), *InventoryEntity(), FactionID(), position)) {
    AimGroupVisualizer::DrawLink(partner.Engine->Position(), partner.Engine->Radius(), position,
                                 GetDeployRadius(InventoryEntity()), lineMaterial_, arrowMaterial_);
  }
}

}  // namespace game
