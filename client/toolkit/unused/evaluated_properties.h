// More components that turn a number into a look, as those in client/toolkit/effects/evaluated_properties.h do.
//
//     EvaluatedRotation: {rotationAxis: Z, rotationCurve: [[-1, -20], [1, 20]]}      # one Euler angle in the world
//     EvaluatedGradientColor: {color: ["#FFFFFF", "#606080"]}        # multiplies the Gradient beside it
//     EvaluatedRichTextFontColorize: {colorizeFace: true, face: [...], colorizeBorder: true, border: [...]}
//     EvaluatedRichTextFontDesaturate: {desaturation: [[0, 0], [1, 1]]}      # greys out the label beside it
#pragma once

#include <optional>

#include "client/toolkit/effects/evaluated_properties.h"
#include "engine/animation/color_gradient.h"
#include "engine/animation/curve.h"
#include "engine/scene/scene_component.h"
#include "engine/text/text_style.h"

namespace game {

class EvaluatedRotation final : public SceneComponent, public IAnimatedProperty {
 public:
  enum class RotationAxis { X, Y, Z };
  friend constexpr const char* EnumNames(RotationAxis) { return "X Y Z"; }

  void Describe(Fields& fields) override;
  void SetValue(float value) override;

 private:
  RotationAxis axis_ = RotationAxis::Z;
  Curve curve_ = Curve::Linear(-0.4f, -45, 0.4f, 45);
};

class EvaluatedGradientColor final : public SceneComponent, public IAnimatedProperty {
 public:
  void Describe(Fields& fields) override;
  void SetValue(float value) override;

 private:
  ColorGradient color_;
  std::optional<CornerColors> corners_;  // at the first value
};

class EvaluatedRichTextFontColorize final : public SceneComponent, public IAnimatedProperty {
 public:
  void Describe(Fields& fields) override;
  void SetValue(float value) override;
  float Value() const { return value_; }

 private:
  void OnFieldsAnimated() override { SetValue(value_); }

  ColorGradient border_;
  ColorGradient face_;
  float value_ = 0;
  bool colorizeFace_ = false;
  bool colorizeBorder_ = false;
  std::optional<Color> shadowColor_;  // at the first value
};

class EvaluatedRichTextFontDesaturate final : public SceneComponent, public IAnimatedProperty {
 public:
  void Describe(Fields& fields) override;
  void SetValue(float value) override;
  float Value() const { return value_; }

 private:
  void OnCreated() override { SetValue(value_); }
  void OnFieldsAnimated() override { SetValue(value_); }

  Curve desaturation_;
  float value_ = 0;
};

}  // namespace game
