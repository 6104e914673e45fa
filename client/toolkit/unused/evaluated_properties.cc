/*
 * Turns one animated number into a rotation, gradient tint, label colour or label greyness by
 * evaluating a curve or colour gradient. Where the result is multiplied onto an existing colour,
 * that colour is stored at the first value and reused from then on. The label components also
 * remember the last number, so that they can apply it again when their fields are animated.
 */
#include "client/toolkit/unused/evaluated_properties.h"

#include <cmath>

#include "client/toolkit/effects/gradient.h"
#include "engine/assets/codecs.h"
#include "engine/math/scalars.h"
#include "engine/scene/transform.h"
#include "engine/text/label.h"

namespace game {

void EvaluatedRotation::Describe(Fields& fields) {
  fields.Add("rotationAxis", axis_);
  fields.Add("rotationCurve", curve_);
}

void EvaluatedRotation::SetValue(float value) {
  Vector3 angles = GetTransform().EulerAngles();
  // The enum's order X, Y, Z doubles as the index, and the other two angles are written back as
  // read. With the default curve, 0.2 gives 22.5 degrees.
  angles[static_cast<int>(axis_)] = curve_.Evaluate(value);
  GetTransform().SetEulerAngles(angles);
}

void EvaluatedGradientColor::Describe(Fields& fields) { fields.Add("color", color_); }

void EvaluatedGradientColor::SetValue(float value) {
  const Ref<Gradient> gradient = GetComponent<Gradient>();
  // Tinting the current corners instead would compound: a tint of 0.5 applied twice would leave
  // 0.25.
  if (!corners_) corners_ = gradient->Corners();
  // The sign is dropped, so -0.3 and 0.3 give the same tint.
  const Color tint = color_.Evaluate(std::abs(value));
  gradient->SetCorners(
      {corners_->TopLeft * tint, corners_->TopRight * tint, corners_->BottomLeft * tint, corners_->BottomRight * tint});
}

void EvaluatedRichTextFontColorize::Describe(Fields& fields) {
  fields.Add("border", border_);
  fields.Add("face", face_);
  fields.Add("value", value_);
  fields.Add("colorizeFace", colorizeFace_);
  fields.Add("colorizeBorder", colorizeBorder_);
}

void EvaluatedRichTextFontColorize::SetValue(float value) {
  value_ = value;
  const Ref<Label> label = GetComponent<Label>();
  if (!shadowColor_) shadowColor_ = label->ShadowColor();
  // The border colour multiplies the stored shadow colour, while the face colour below replaces
  // the old one outright.
  if (colorizeBorder_) label->SetShadowColor(*shadowColor_ * border_.Evaluate(std::abs(value)));
  if (colorizeFace_) label->SetFaceColor(face_.Evaluate(std::abs(value)));
}

void EvaluatedRichTextFontDesaturate::Describe(Fields& fields) {
  fields.Add("desaturation", desaturation_);
  fields.Add("value", value_);
}

void EvaluatedRichTextFontDesaturate::SetValue(float value) {
  value_ = value;
  // Unlike the colours above, the curve sees the signed number, and its result is limited to 0 to
  // 1.
  GetComponent<Label>()->SetDesaturation(Clamp01(desaturation_.Evaluate(value)));
}

}  // namespace game
