// The beam of a siege engine that fires without a projectile. It is stretched along y to where the engine hits.
//
//     SpecialEffectBeam:
//       beamSceneObject: Beam       # active while it fires
//       beamTransform: Ray
//       minDist: 2
//       maxDist: 75
//       systems: [Core, Sparks]     # they share one material, whose colour changes while it fires
//       startColor: "#FFD84A"
//       endColor: "#F0343C"
//       time: 10
//       fireAnimation: Model        # a `ClipPlayer`, which plays its default clip meanwhile
#pragma once

#include <vector>

#include "client/battle/view/graphic_parts.h"
#include "engine/math/color.h"
#include "engine/math/vectors.h"
#include "engine/scene/scene_component.h"

namespace game {

class ClipPlayer;
class Material;
class ParticleSystem;

class SpecialEffectBeam final : public SceneComponent, public IViewItemInteractor {
 public:
  void Describe(Fields& fields) override;

  void SetValue(bool isOn);
  /// Switches it on, as far as that point.
  void ReachTo(Vector3 impactPoint);

 private:
  void OnCreated() override;
  void OnFrame() override;

  Ref<Transform> beamTransform_;
  Ref<SceneObject> beamSceneObject_;
  std::vector<Ref<ParticleSystem>> systems_;
  Color startColor_ = WHITE;
  Color endColor_ = WHITE;
  float time_ = 10;
  float minDist_ = 2;
  float maxDist_ = 75;
  Ref<ClipPlayer> fireAnimation_;
  Ref<Material> particleMaterial_;

  double startTime_ = 0;
  bool isOn_ = false;
};

}  // namespace game
