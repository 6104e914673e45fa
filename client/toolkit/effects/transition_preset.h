#pragma once

#include "engine/animation/curve.h"
#include "engine/assets/asset.h"
#include "engine/math/vectors.h"

// How a panel opens and closes. The curves of both halves run from 0 to 1.
//
//     TransitionPreset:
//       begin: {speed: 4, opacity: [0, 1], scaleX: [0.8, 1], scaleY: [0.8, 1]}
//       end: {speed: 6, opacity: [1, 0], scaleX: 1, scaleY: 1, positionY: [0, -40]}
//
// kit/transitions/ has those for screens and popups.

namespace game {

struct TransitionData {
  struct Values {
    float Opacity;
    Vector3 Scale, Position, Rotation;
  };

  void Describe(Fields& fields);

  /// The time is clamped to 0..1.
  Values GetValuesAtTime(float time) const;

  /// Progress per second.
  float Speed = 1;
  Curve Opacity = Curve::Linear(0, 0, 1, 1);
  Curve ScaleX = Opacity, ScaleY = Opacity, ScaleZ = Opacity;
  Curve PositionX, PositionY, PositionZ;
  Curve RotationX, RotationY, RotationZ;  // in degrees
};

class TransitionPreset final : public Asset {
 public:
  void Describe(Fields& fields) override;

  TransitionData Begin;
  TransitionData End;
};

}  // namespace game
