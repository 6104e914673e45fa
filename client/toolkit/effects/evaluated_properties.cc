#include "client/toolkit/effects/evaluated_properties.h"

#include <cmath>

#include "client/toolkit/effects/gradient.h"
#include "engine/animation/clip_player.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/canvas_group.h"
#include "engine/math/scalars.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "engine/text/label.h"

namespace game {

void EvaluatedAnimation::Describe(Fields& fields) { fields.Add("animator", animator_); }

void EvaluatedAnimation::SetValue(float value) {
  if (!animator_) animator_ = GetComponent<ClipPlayer>();
  ClipState* state = animator_->DefaultState();
  if (!state) return;
  state->IsEnabled = true;
  state->Weight = 1;
  state->Speed = 0;
  state->SetTime(value);
  animator_->Sample();  // this frame's animation step may be over
}

void EvaluatedGradientColor::Describe(Fields& fields) { fields.Add("color", color_); }

void EvaluatedGradientColor::SetValue(float value) {
  const Ref<Gradient> gradient = GetComponent<Gradient>();
  if (!baseCorners_) baseCorners_ = gradient->Corners();
  const CornerColors& base = *baseCorners_;
  const Color tint = color_.Evaluate(std::abs(value));
  gradient->SetCorners({base.TopLeft * tint, base.TopRight * tint, base.BottomLeft * tint, base.BottomRight * tint});
}

void EvaluatedImageColor::Describe(Fields& fields) {
  fields.Add("color", color_);
  fields.Add("graphic", graphic_);
}

void EvaluatedImageColor::SetValue(float value) {
  if (!graphic_) graphic_ = GetComponent<Graphic>();
  Owner().SetActive(std::abs(value) != 1);
  graphic_->SetColor(color_.Evaluate(std::abs(value)));
}

void EvaluatedRotation::Describe(Fields& fields) {
  fields.Add("rotationAxis", rotationAxis_);
  fields.Add("rotationCurve", rotationCurve_);
}

void EvaluatedRotation::SetValue(float value) {
  Vector3 angles = GetTransform().EulerAngles();
  angles[static_cast<int>(rotationAxis_)] = rotationCurve_.Evaluate(value);
  GetTransform().SetEulerAngles(angles);
}

void EvaluatedScale::Describe(Fields& fields) { fields.Add("scalingCurve", scalingCurve_); }

void EvaluatedScale::SetValue(float value) { GetTransform().SetLocalScale(Vector3(scalingCurve_.Evaluate(value))); }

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
  if (!startBorderColor_) startBorderColor_ = label->ShadowColor();
  if (colorizeBorder_) label->SetShadowColor(*startBorderColor_ * border_.Evaluate(std::abs(value)));
  if (colorizeFace_) label->SetFaceColor(face_.Evaluate(std::abs(value)));
}

void EvaluatedRichTextFontDesaturate::Describe(Fields& fields) {
  fields.Add("desaturation", desaturation_);
  fields.Add("value", value_);
}

void EvaluatedRichTextFontDesaturate::SetValue(float value) {
  value_ = value;
  GetComponent<Label>()->SetDesaturation(Clamp01(desaturation_.Evaluate(value)));
}

void EvaluatedTransparency::Describe(Fields& fields) {
  fields.Add("alpha", alpha_);
  fields.Add("fader", fader_);
}

void EvaluatedTransparency::SetValue(float value) {
  if (!fader_) fader_ = GetComponent<CanvasGroup>();
  fader_->SetAlpha(alpha_.Evaluate(value));
}

}  // namespace game
