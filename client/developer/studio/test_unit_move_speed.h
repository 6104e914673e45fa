#pragma once

#include "engine/scene/scene_component.h"

namespace game {

class ClipPlayer;
class CombatStatRow;
class Transform;

/// Lets a unit walk along a track, to find the speed of its clip at which its feet don't slide.
///
///     TestUnitMoveSpeed:
///       unitTemplate: models/units/raider.yaml
///       unitSpeed: 3                    # metres a second
///       unitMoveAnimationName: move
///       startingPoint: Start
///       endingPoint: End                # further along the z axis
///       setScaleToOne: true             # the model's, in place of that in the template
///       speedRow: Speed                 # the clip's speed
///       resultRow: Result               # the same for each metre a second
class TestUnitMoveSpeed final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// For a slider.
  void SetMoveAnimationSpeed(float speed);

 private:
  void OnStart() override;
  void OnFrame() override;
  void OnDisabled() override;

  bool setScaleToOne_ = false;
  Ref<SceneObject> unitTemplate_;
  float unitSpeed_ = 1;
  std::string unitMoveAnimationName_ = "move";
  Ref<Transform> startingPoint_;
  Ref<Transform> endingPoint_;
  Ref<CombatStatRow> speedRow_;
  Ref<CombatStatRow> resultRow_;

  Ref<SceneObject> unitInstance_;
  Ref<ClipPlayer> unitAnimation_;
};

}  // namespace game
