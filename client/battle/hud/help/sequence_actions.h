// What the steps of a `SequenceSystem` can do. `SendAnalyticsEventAction` is another.
#pragma once

#include <string>
#include <vector>

#include "client/flow/screen_parts.h"
#include "client/toolkit/sequence_action.h"
#include "engine/scene/scene_component.h"

namespace game {

class HudAimGroupVisualizer;
class PositionDeployValidator;

///     EnableDeployValidatorAction: {validator: Spot, validatorActive: false}
class EnableDeployValidatorAction final : public SceneComponent, public ISequenceAction {
 public:
  void Describe(Fields& fields) override;
  void Execute() override;

 private:
  Ref<PositionDeployValidator> validator_;
  bool validatorActive_ = true;
};

/// Holds the battle's camera. With neither of the two locks, it lets the camera go.
///
///     LockCameraAction: {lockRotation: true, angle: 90, threshold: 10, lockZoom: true, zoom: 0.5}
class LockCameraAction final : public SceneComponent, public ISequenceAction, public IDataInteractor {
 public:
  void Describe(Fields& fields) override;
  void Execute() override;

 private:
  bool lockRotation_ = false;
  float angle_ = 0;
  float threshold_ = 0;
  bool lockZoom_ = false;
  float zoom_ = 0;
};

///     SetActiveSequenceAction: {target: Hint, targetActive: true}
class SetActiveSequenceAction final : public SceneComponent, public ISequenceAction {
 public:
  void Describe(Fields& fields) override;
  void Execute() override;

 private:
  Ref<SceneObject> target_;
  bool targetActive_ = false;
};

/// Allows or forbids the hints that show how the player's siege engines are aimed.
///
///     SetAimGroupHelpSequenceAction: {aimGroupVisualizer: AimGroups, helpActive: false}
class SetAimGroupHelpSequenceAction final : public SceneComponent, public ISequenceAction {
 public:
  void Describe(Fields& fields) override;
  void Execute() override;

 private:
  Ref<HudAimGroupVisualizer> aimGroupVisualizer_;
  bool helpActive_ = false;
};

/// Lets the player use some cards, or forbids it. Without a list, it means all. It stands below the `HudArmyDisplayer`.
///
///     SetCardAllowedAction: {entities: [raiders], allowed: true}
class SetCardAllowedAction final : public SceneComponent, public ISequenceAction {
 public:
  void Describe(Fields& fields) override;
  void Execute() override;

 private:
  void Apply(const Ref<SceneObject>& card) const;

  std::vector<std::string> entities_;
  bool allowed_ = true;
};

}  // namespace game
