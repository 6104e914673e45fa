#pragma once

#include <string>

#include "client/toolkit/object_display.h"
#include "client/units/upgrade_display.h"
#include "engine/core/signal.h"
#include "engine/math/vectors.h"

namespace game {

class Camera;
class ClipPlayer;
class Entity;
class GachaModelComponent;
class GachaVoicePlayer;

/// Shows a unit's showcase model below its object, and frames it with a camera that looks at it from where it stands.
/// Models of up to `minUnitHeight` are all shown at the same scale.
///
///     UnitInspectModelDisplay: {modelCamera: Camera, framePadding: 2, useCameraLerp: true}
///
/// The model can play one of its clips over the one that it plays by default: the first other clip of its `ClipPlayer`.
/// Its `GachaVoicePlayer` speaks to it.
class UnitInspectModelDisplay final : public SceneComponent, public IUpgradeDisplay {
 public:
  struct ModelDisplayData {
    Shared<game::Entity> Entity;
    /// Moves the camera aside, in multiples of the model's largest dimension, so that the model isn't in the middle.
    Vector3 CameraOffset{0};
  };

  void Describe(Fields& fields) override;

  /// Does nothing if that model is shown already, or if the unit has none.
  void DisplayModel(const ModelDisplayData& data);
  /// The camera goes back to where it stood.
  void Clear();
  /// For a unit that the player has just won.
  void PlayDiscoverAnimation();
  void PlayUpgradeAnimation();
  void OnUnitUpgraded(bool) override { PlayUpgradeAnimation(); }

  /// After each load, even if there was no such model.
  Signal<> Loaded;

 private:
  struct CameraPose {
    Vector3 Position{0};
    Quaternion Rotation = NO_ROTATION;
    float FieldOfView = 20;
  };

  void OnEnabled() override;
  void OnFrame() override;
  void SetUpCamera(const GachaModelComponent& model, Vector3 cameraOffset);
  void PlaceCamera(const CameraPose& pose);
  void EaseCamera();
  Routine LoadAndDisplayModel(std::string modelId);
  void PlayAnimation();
  Routine PlayClipOnce(Ref<ClipPlayer> player, std::string clip);
  Routine SpeakLater(Ref<GachaVoicePlayer> voice);

  Ref<Camera> modelCamera_;
  float modelHeightPctToTarget_ = 0.5f;
  float framePadding_ = 1;
  float minUnitHeight_ = 4;
  bool useCameraLerp_ = false;
  float cameraLerpSpeed_ = 0.75f;

  Ref<SceneObject> model_;
  std::string loadedModelId_;
  CameraPose restingPose_, targetPose_;
  bool isLerping_ = false;
  RoutineHandle loading_, animation_, voice_;
};

}  // namespace game
