// Draws the particles of the system beside it together with those of all others that have the same material. So the
// sprites of a battle take two draw calls, and one more for what distorts the picture. Balls and debris are copies of a
// mesh, and take one for each 48. The `ParticleSystem` itself has no material then.
//
//     BatchedParticles:
//       material: air.yaml
//       sprite: spark.svg   # none for balls and debris
//       additive: 0.2       # these two are `_Additive` and `_DepthOffset` of shaders/effect.shader
//       depthOffset: 1
//
// Within a batch, sprites are drawn by the `sortingOrder` of their systems and then from old to new, whatever their
// distance.
#pragma once

#include "engine/scene/scene_component.h"

namespace game {

class DrawList;
class Material;
class ParticleSystem;
class Sprite;

class BatchedParticles final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  struct Batches;

  void OnEnabled() override;
  void OnDisabled() override;
  void AddTo(DrawList& list) const;

  Ref<Material> material_;
  Ref<Sprite> sprite_;
  float additive_ = 0;
  float depthOffset_ = 0;

  Batches* batches_ = nullptr;  // from when it is enabled
  Ref<ParticleSystem> system_;
  int order_ = 0;
};

}  // namespace game
