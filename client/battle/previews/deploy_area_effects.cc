/*
 * Turns an object to the local player's zone once, at the start, and answers projectile hits with
 * effects from a small pool. A hit takes an idle or a new effect, which is coloured by side, laid
 * on the surface and played. The angle worked out at the start serves both the renderer and the
 * choice of side.
 */
#include "client/battle/previews/deploy_area_effects.h"

#include <algorithm>
#include <iterator>

#include "client/battle/effects/fx_anim_events_manager.h"
#include "client/battle/effects/fx_controller.h"
#include "client/battle/runner/view_faction.h"
#include "client/battle/view/faction_interpolator.h"
#include "client/battle/view/game_view.h"
#include "engine/assets/codecs.h"
#include "engine/assets/fields.h"
#include "engine/graphics/renderer.h"
#include "engine/math/rotations.h"
#include "engine/scene/instantiate.h"
#include "engine/scene/transform.h"

namespace game {

namespace {

/// A hit within this squared distance of a playing effect gets none of its own.
constexpr float SAME_HIT_SQR_DISTANCE = 0.025f;

}  // namespace

// The zone's offset is in radians and is subtracted, so a positive offset turns the other way from
// positive `degrees`.
Quaternion TurnWithZone(const DeploymentArea& zone, float degrees) {
  return glm::angleAxis(glm::radians(degrees) - static_cast<float>(zone.OffsetAngle), WORLD_UP);
}

void DeployAreaController::Describe(Fields& fields) {
  fields.Add("hitEffectTemplate", hitEffectTemplate_);
  fields.Add("maxHitEffects", maxHitEffects_);
}

void DeployAreaController::OnStart() {
  if (ViewItem()) {
    const DeploymentArea& zone = ViewItem()->View().LocalPlayer()->DeployArea();
    // If the two angles add up to 290 degrees, 70 lie outside the zone and the result is 35. A sum
    // above 360 gives 0 rather than a negative angle.
    invalidAreaAngle_ = std::max(0.0f, 360 - glm::degrees(static_cast<float>(zone.MaxAngle + zone.Angle))) / 2;
    GetTransform().SetRotation(TurnWithZone(zone, 180));
  }
  // Runs without a view item too; the renderer then gets the default angle.
  if (const Ref<Renderer> area = GetComponent<Renderer>())
    area->Values().SetFloat("_InvalidAreaAngle", invalidAreaAngle_);
}

void DeployAreaController::OnProjectileHit(Vector3 position, Vector3 surfaceNormal, Vector3) {
  const Ref<FXController> effect = TakeEffect(position);
  if (!effect) return;
  effect->SetCurrentColor(IsFriendly(surfaceNormal) ? UnitColor::FriendlyUnitColor : UnitColor::EnemyUnitColor);
  Transform& transform = effect->GetTransform();
  // A pooled effect still has the place and turn of its last hit, so all of them are set again
  // before it plays.
  transform.SetLocalScale(Vector3(1));
  transform.SetPosition(position);
  transform.SetRotation(FromToRotation(WORLD_FORWARD, surfaceNormal));
  effect->Play();
}

/// A shield has its owner's colour. What belongs to no side has that of the side from which it was hit.
bool DeployAreaController::IsFriendly(Vector3 surfaceNormal) const {
  const auto* faction = ViewItem() ? ViewItem()->TryGetInterpolator<FactionInterpolator>() : nullptr;
  if (faction && faction->IsFactionKnown()) return faction->LocalFaction();
  // Maps the dot product from -1..1 to 0..1. With an angle of 35 the limit is about 0.19: a
  // surface that faces against the object's forward direction scores 1 and is friendly, one that
  // faces along it scores 0 and is not.
  return glm::dot(surfaceNormal, -GetTransform().Forward()) * 0.5f + 0.5f > invalidAreaAngle_ / 180;
}

Ref<FXController> DeployAreaController::TakeEffect(Vector3 position) {
  if (!hitEffectTemplate_) return nullptr;
  // Drops empty references first, since the loop dereferences each entry.
  std::erase(hitEffectsPool_, Ref<FXController>());
  for (const Ref<FXController>& effect : hitEffectsPool_) {
    if (!effect->IsPlaying()) return effect;
    const Vector3 way = effect->GetTransform().Position() - position;
    if (glm::dot(way, way) <= SAME_HIT_SQR_DISTANCE) return nullptr;
  }
  // With the pool full and busy, a further hit is dropped rather than cutting short an effect that
  // is playing.
  if (std::ssize(hitEffectsPool_) >= maxHitEffects_) return nullptr;
  return hitEffectsPool_.emplace_back(Instantiate(*hitEffectTemplate_, &Owner()));
}

}  // namespace game
