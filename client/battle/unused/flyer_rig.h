// Helpers for the parts of a flying unit.
#pragma once

#include <vector>

#include "engine/math/vectors.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Keeps its object between bones. With two, it is blended from the first to the second by the second's weight, and
/// turns with them. With any other number, it is at the weighted sum of their positions.
///
///     FlyerThruster: {targetBones: [{transform: Body}, {transform: Tail, weight: 0.5}], positionOffset: [0, -0.2, 0]}
class FlyerThruster final : public SceneComponent {
 public:
  struct BoneTransform {
    void Describe(Fields& fields);

    float Weight = 0;
    Ref<Transform> Bone;
  };

  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;
  void OnLateFrame() override;

  std::vector<BoneTransform> targetBones_;
  bool positionLink_ = true;
  bool rotationLink_ = true;
  Vector3 positionOffset_{0};
  Vector3 rotationOffset_{0};  // in degrees
};

/// Slides a part outwards as its own object speeds up, by `targetPosition` at `maxSpeed`.
///
///     FlyerWingExtender: {target: WingTip, targetPosition: [0.5, 0, 0], maxSpeed: 20}
class FlyerWingExtender final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;
  void OnLateFrame() override;

  Ref<Transform> target_;
  Vector3 targetPosition_{0};
  float maxSpeed_ = 20;

  Vector3 startPosition_{0};
  Vector3 previousPosition_{0};
  Vector3 frameVelocity_{0};
};

}  // namespace game
