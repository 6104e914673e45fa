#pragma once

#include <vector>

#include "client/battle/view/graphic_parts.h"
#include "client/battle/view/visualizers.h"
#include "engine/scene/scene_component.h"

namespace game {

// For the graphic of an entity that stands for the deployment zone, such as a shield around the field.

class DeploymentArea;
class FXController;

/// Turned by that angle from the middle of a zone.
Quaternion TurnWithZone(const DeploymentArea& zone, float degrees);

/// Turns its object to the local player's side, and shows where projectiles strike it, in its owner's colour. Without
/// an owner, a surface that faces away from that side is friendly. The renderer beside it gets `_InvalidAreaAngle`.
///
///     DeployAreaController: {hitEffectTemplate: shield_hit.yaml, maxHitEffects: 10}
class DeployAreaController final : public SceneComponent, public IViewItemInteractor, public IProjectileHitVisualizer {
 public:
  void Describe(Fields& fields) override;
  void OnProjectileHit(Vector3 position, Vector3 surfaceNormal, Vector3 impactNormal) override;

 private:
  void OnStart() override;
  bool IsFriendly(Vector3 surfaceNormal) const;
  /// Null if the hit isn't to be shown.
  Ref<FXController> TakeEffect(Vector3 position);

  Ref<FXController> hitEffectTemplate_;
  int maxHitEffects_ = 10;

  float invalidAreaAngle_ = 35;  // half of the degrees that lie outside the zone
  std::vector<Ref<FXController>> hitEffectsPool_;
};

}  // namespace game
