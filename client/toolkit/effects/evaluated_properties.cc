#include "client/toolkit/effects/evaluated_properties.h"

#include <cmath>
#include <optional>

#include "client/toolkit/effects/gradient.h"
#include "engine/animation/clip_player.h"
#include "engine/animation/color_gradient.h"
#include "engine/animation/curve.h"
#include "engine/assets/class_registry.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/canvas_group.h"
#include "engine/math/scalars.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "engine/text/label.h"

namespace game {
namespace {

class EvaluatedProperty : public SceneComponent, public IAnimatedProperty {
 protected:
  /// The field's target, or by default the component beside this one.
  template <class T>
  T& Find(Ref<T>& target) {
    if (!target) target = GetComponent<T>();
    return *target;
  }
};

class EvaluatedScale final : public EvaluatedProperty {
  void Describe(Fields& fields) override { fields.Add("scalingCurve", curve_); }
  void SetValue(float value) override { GetTransform().SetLocalScale(Vector3(curve_.Evaluate(value))); }

  Curve curve_{{{-0.4f, 0.6f, 0, 1}, {0, 1, 1, -1}, {0.4f, 0.6f, -1, 0}}};
};

enum class RotationAxis { X, Y, Z };
constexpr const char* EnumNames(RotationAxis) { return "X Y Z"; }

class EvaluatedRotation final : public EvaluatedProperty {
  void Describe(Fields& fields) override {
    fields.Add("rotationAxis", axis_);
    fields.Add("rotationCurve", curve_);
  }
  void SetValue(float value) override {
    Vector3 angles = GetTransform().EulerAngles();
    angles[static_cast<int>(axis_)] = curve_.Evaluate(value);
    GetTransform().SetEulerAngles(angles);
  }

  RotationAxis axis_ = RotationAxis::Z;
  Curve curve_ = Curve::Linear(-0.4f, -45, 0.4f, 45);
};

class EvaluatedTransparency final : public EvaluatedProperty {
  void Describe(Fields& fields) override {
    fields.Add("alpha", alpha_);
    fields.Add("fader", fader_);
  }
  void SetValue(float value) override { Find(fader_).SetAlpha(alpha_.Evaluate(value)); }

  Curve alpha_;
  Ref<CanvasGroup> fader_;
};

class EvaluatedImageColor final : public EvaluatedProperty {
  void Describe(Fields& fields) override {
    fields.Add("color", color_);
    fields.Add("graphic", graphic_);
  }
  void SetValue(float value) override {
    Owner().SetActive(std::abs(value) != 1);
    Find(graphic_).SetColor(color_.Evaluate(std::abs(value)));
  }

  ColorGradient color_;
  Ref<Graphic> graphic_;
};

class EvaluatedGradientColor final : public EvaluatedProperty {
  void Describe(Fields& fields) override { fields.Add("color", color_); }
  void SetValue(float value) override {
    const Ref<Gradient> gradient = GetComponent<Gradient>();
    if (!corners_) corners_ = gradient->Corners();
    const Color tint = color_.Evaluate(std::abs(value));
    gradient->SetCorners({corners_->TopLeft * tint, corners_->TopRight * tint, corners_->BottomLeft * tint,
                          corners_->BottomRight * tint});
  }

  ColorGradient color_;
  std::optional<CornerColors> corners_;  // at the first value
};

class EvaluatedAnimation final : public EvaluatedProperty {
  void Describe(Fields& fields) override { fields.Add("animator", animator_); }
  void SetValue(float value) override {
    ClipState* state = Find(animator_).DefaultState();
    if (!state) return;
    state->IsEnabled = true;
    state->Weight = 1;
    state->Speed = 0;
    state->SetTime(value);
    animator_->Sample();  // this frame's animation step may be over
  }

  Ref<ClipPlayer> animator_;
};

class EvaluatedRichTextFontColorize final : public EvaluatedProperty {
  void Describe(Fields& fields) override {
    fields.Add("border", border_);
    fields.Add("face", face_);
    fields.Add("value", value_);
    fields.Add("colorizeFace", colorizeFace_);
    fields.Add("colorizeBorder", colorizeBorder_);
  }
  void OnFieldsAnimated() override { SetValue(value_); }
  void SetValue(float value) override {
    value_ = value;
    const Ref<Label> label = GetComponent<Label>();
    if (!shadowColor_) shadowColor_ = label->ShadowColor();
    if (colorizeBorder_) label->SetShadowColor(*shadowColor_ * border_.Evaluate(std::abs(value)));
    if (colorizeFace_) label->SetFaceColor(face_.Evaluate(std::abs(value)));
  }

  ColorGradient border_;
  ColorGradient face_;
  float value_ = 0;
  bool colorizeFace_ = false;
  bool colorizeBorder_ = false;
  std::optional<Color> shadowColor_;  // at the first value
};

class EvaluatedRichTextFontDesaturate final : public EvaluatedProperty {
  void Describe(Fields& fields) override {
    fields.Add("desaturation", desaturation_);
    fields.Add("value", value_);
  }
  void OnCreated() override { SetValue(value_); }
  void OnFieldsAnimated() override { SetValue(value_); }
  void SetValue(float value) override {
    value_ = value;
    GetComponent<Label>()->SetDesaturation(Clamp01(desaturation_.Evaluate(value)));
  }

  Curve desaturation_;
  float value_ = 0;
};

}  // namespace

void RegisterEvaluatedProperties(ClassRegistry& classes) {
  classes.Register<EvaluatedAnimation>();
  classes.Register<EvaluatedGradientColor>();
  classes.Register<EvaluatedImageColor>();
  classes.Register<EvaluatedRichTextFontColorize>();
  classes.Register<EvaluatedRichTextFontDesaturate>();
  classes.Register<EvaluatedRotation>();
  classes.Register<EvaluatedScale>();
  classes.Register<EvaluatedTransparency>();
}

}  // namespace game
