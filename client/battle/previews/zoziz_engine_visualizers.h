#pragma once

#include <vector>

#include "client/battle/previews/aimable.h"
#include "client/battle/view/visualizers.h"
#include "engine/scene/scene_component.h"

namespace game {

// They move the parts of a siege engine's graphic. All fields are optional. battle/units/trebuchet.yaml is an example.

class ClipPlayer;

/// Turns the engine, plays the clip `fire` for each volley, and hands the reload to the progress visualizers on and
/// below its object.
class BaseZozizEngineVisualizer : public SceneComponent, public IZozizEngineVisualizer {
 public:
  void Describe(Fields& fields) override;
  void UpdateVisuals(const Visuals& visuals) override;

 private:
  void OnCreated() override { reloadProgressVisualizers_ = GetComponentsInChildren<IProgressVisualizer>(); }

  Ref<Transform> rotationAnchor_;
  bool invertRotationDirection_ = false;
  Ref<ClipPlayer> fireAnimation_;
  std::vector<Ref<IProgressVisualizer>> reloadProgressVisualizers_;
};

/// An engine whose beam swings back as it reloads.
///
///     CatapultVisualizer:
///       rotationAnchor: Model
///       fireAnimation: Model
///       beamAnchor: Beam
///       minBeamAngle: 0       # just after a shot
///       maxBeamAngle: 90      # loaded
///       beamEaseSpeed: 10
class CatapultVisualizer final : public BaseZozizEngineVisualizer {
 public:
  void Describe(Fields& fields) override;
  void UpdateVisuals(const Visuals& visuals) override;

 private:
  Ref<Transform> beamAnchor_;
  float minBeamAngle_ = 0;
  float maxBeamAngle_ = 90;
  float beamEaseSpeed_ = 10;
};

/// An engine whose barrel rises with the range of its shot.
///
///     DirectZozizEngineVisualizer:
///       rotationAnchor: Model
///       invertRotationDirection: false
///       fireAnimation: Model
///       verticalRotationAnchor: Aim
///       invertVerticalRotationDirection: false
///       minPowerVertialRotation: 0
///       maxPowerVertialRotation: -30
///       chargeEffect: Sparks   # is active while it reloads
class DirectZozizEngineVisualizer final : public BaseZozizEngineVisualizer {
 public:
  void Describe(Fields& fields) override;
  void UpdateVisuals(const Visuals& visuals) override;

 private:
  Ref<Transform> verticalRotationAnchor_;
  bool invertVerticalRotationDirection_ = false;
  float minPowerVertialRotation_ = 0;
  float maxPowerVertialRotation_ = -30;
  Ref<SceneObject> chargeEffect_;
};

}  // namespace game
