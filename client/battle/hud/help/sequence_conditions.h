// What the steps of a `SequenceSystem` can wait for.
#pragma once

#include <optional>
#include <string>

#include "client/battle/hud/help/sequence_system.h"
#include "client/battle/hud/hud_component.h"

namespace game {

class AimGroupInterpolator;
class GameCamera;
class GameViewItem;
class HudCommandSender;

/// The player has released the aim of a siege engine.
///
///     AimUnitSequenceCondition: {}
class AimUnitSequenceCondition final : public HudComponent, public ISequenceCondition {
 public:
  /// A new engine needs this long until it can be aimed.
  static constexpr float SECONDS_WITHOUT_ENGINE = 8;

  void ActivateCondition() override;
  bool CheckCondition() override { return hasAimed_; }
  /// Not without an engine.
  bool CanStillHold() override { return secondsWithoutEngine_ < SECONDS_WITHOUT_ENGINE; }

 private:
  void OnMatchFound() override;
  void OnFrame() override;

  bool hasAimed_ = false;
  float secondsWithoutEngine_ = 0;
};

/// The player has played a unit or a power.
///
///     DeployUnitSequenceCondition: {entityUID: raiders}
class DeployUnitSequenceCondition final : public HudComponent, public ISequenceCondition {
 public:
  void Describe(Fields& fields) override;
  void ActivateCondition() override { hasDeployed_ = false; }
  bool CheckCondition() override { return hasDeployed_; }
  /// Not when its last card is gone.
  bool CanStillHold() override;

 private:
  void OnMatchFound() override;

  std::string entityUID_;
  bool hasDeployed_ = false;
};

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

/// The cards aren't recharging. It stands below the `HudCommandSender`.
///
///     ReadyToDeployUnitSequenceCondition: {}
class ReadyToDeployUnitSequenceCondition final : public SceneComponent, public ISequenceCondition {
 public:
  bool CheckCondition() override;

 private:
  Ref<HudCommandSender> hudCommandSender_;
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

/// The step runs for so many seconds. They also pass while the game stands still.
///
///     TimeSequenceCondition: {time: 1}
class TimeSequenceCondition final : public SceneComponent, public ISequenceCondition {
 public:
  void Describe(Fields& fields) override;
  void ActivateCondition() override { elapsedTime_ = 0; }
  bool CheckCondition() override { return elapsedTime_ >= time_; }

 private:
  void OnFrame() override;

  float time_ = 1;
  float elapsedTime_ = 0;
};

}  // namespace game
