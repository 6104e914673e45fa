#include "client/toolkit/effects/transition_preset.h"

#include "engine/assets/codecs.h"
#include "engine/math/scalars.h"

namespace game {

void TransitionData::Describe(Fields& fields) {
  fields.Add("speed", Speed);
  fields.Add("opacity", Opacity);
  fields.Add("scaleX", ScaleX);
  fields.Add("scaleY", ScaleY);
  fields.Add("scaleZ", ScaleZ);
  fields.Add("positionX", PositionX);
  fields.Add("positionY", PositionY);
  fields.Add("positionZ", PositionZ);
  fields.Add("rotationX", RotationX);
  fields.Add("rotationY", RotationY);
  fields.Add("rotationZ", RotationZ);
}

TransitionData::Values TransitionData::GetValuesAtTime(float time) const {
  const float t = Clamp01(time);
  return {Opacity.Evaluate(t),
          {ScaleX.Evaluate(t), ScaleY.Evaluate(t), ScaleZ.Evaluate(t)},
          {PositionX.Evaluate(t), PositionY.Evaluate(t), PositionZ.Evaluate(t)},
          {RotationX.Evaluate(t), RotationY.Evaluate(t), RotationZ.Evaluate(t)}};
}

void TransitionPreset::Describe(Fields& fields) {
  fields.Add("begin", Begin);
  fields.Add("end", End);
}

}  // namespace game
