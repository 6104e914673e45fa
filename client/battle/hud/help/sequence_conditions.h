// What the steps of a `SequenceSystem` can wait for.
#pragma once

#include <string>

#include "client/battle/hud/help/sequence_system.h"
#include "client/battle/hud/hud_component.h"

namespace game {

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

/// The cards aren't recharging. It stands below the `HudCommandSender`.
///
///     ReadyToDeployUnitSequenceCondition: {}
class ReadyToDeployUnitSequenceCondition final : public SceneComponent, public ISequenceCondition {
 public:
  bool CheckCondition() override;

 private:
  Ref<HudCommandSender> hudCommandSender_;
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
