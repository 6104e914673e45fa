// Further conditions and actions for the steps of a `SequenceSystem`.
#pragma once

#include <optional>
#include <string>

#include "client/battle/hud/help/sequence_system.h"
#include "client/battle/hud/hud_component.h"
#include "client/toolkit/sequence_action.h"
#include "engine/math/vectors.h"

namespace game {

class ClipPlayer;
class WorldMarker;

/// All siege engines that are on the field fire, also if there are none.
///
///     AllAimGroupsFireingSequenceCondition: {}
class AllAimGroupsFireingSequenceCondition final : public HudComponent, public ISequenceCondition {
 public:
  bool CheckCondition() override;
};

/// So many living copies of a blueprint are on the field, no more and no less.
///
///     EntityCloneInSceneSequenceCondition: {entityID: raiders, amount: 1}
class EntityCloneInSceneSequenceCondition final : public HudComponent, public ISequenceCondition {
 public:
  void Describe(Fields& fields) override;
  bool CheckCondition() override;

 private:
  std::string entityID_;
  int32_t amount_ = 0;
};

/// So many living entities with a component of that type are on the field, no more and no less.
///
///     EntityInSceneSequenceCondition: {componentTypeName: Game.Core.ZozizEngineComponent, amount: 1}
class EntityInSceneSequenceCondition final : public HudComponent, public ISequenceCondition {
 public:
  void Describe(Fields& fields) override;
  bool CheckCondition() override;

 private:
  std::string componentTypeName_;
  int32_t amount_ = 0;
};

/// The player has selected something, such as a siege engine.
///
///     HasItemSelectedSequenceCondition: {}
class HasItemSelectedSequenceCondition final : public HudComponent, public ISequenceCondition {
 public:
  bool CheckCondition() override;
};

/// The player can still deploy that unit.
///
///     HasUnitInDeckSequenceCondition: {entityUID: raiders}
class HasUnitInDeckSequenceCondition final : public HudComponent, public ISequenceCondition {
 public:
  void Describe(Fields& fields) override;
  bool CheckCondition() override;

 private:
  std::string entityUID_;
};

/// The player has turned the camera to about that angle.
///
///     RotateCameraSequenceCondition: {targetDegrees: 180, deadzone: 20}
class RotateCameraSequenceCondition final : public SceneComponent, public ISequenceCondition, public IDataInteractor {
 public:
  void Describe(Fields& fields) override;
  void ActivateCondition() override { angle_.reset(); }
  bool CheckCondition() override;

 private:
  void OnFrame() override;

  float targetDegrees_ = 180;
  float deadzone_ = 20;
  std::optional<float> angle_;
};

/// Plays the default clip, beside an `UnscaledAnimationPlayer` from its start.
///
///     PlayAnimationAction: {animation: Hand}
class PlayAnimationAction final : public SceneComponent, public ISequenceAction {
 public:
  void Describe(Fields& fields) override;
  void Execute() override;

 private:
  Ref<ClipPlayer> animation_;
};

///     StopAnimationAction: {animation: Hand}
class StopAnimationAction final : public SceneComponent, public ISequenceAction {
 public:
  void Describe(Fields& fields) override;
  void Execute() override;

 private:
  Ref<ClipPlayer> animation_;
};

///     UpdateWorldMarkerAction: {worldMarker: Spot, worldPosition: [10, 0, -20]}
class UpdateWorldMarkerAction final : public SceneComponent, public ISequenceAction {
 public:
  void Describe(Fields& fields) override;
  void Execute() override;

 private:
  Ref<WorldMarker> worldMarker_;
  Vector3 worldPosition_{0};
};

}  // namespace game
