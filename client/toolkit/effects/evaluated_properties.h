#pragma once

#include <optional>

#include "engine/animation/color_gradient.h"
#include "engine/animation/curve.h"
#include "engine/scene/scene_component.h"
#include "engine/text/text_style.h"

// Components that turn one number, usually from a `CarouselAnimator`, into a look. Curves are read at the number, and
// colour gradients at its absolute value.
//
//     EvaluatedScale: {scalingCurve: [[-1, 0.6], [0, 1], [1, 0.6]]}
//     EvaluatedRotation: {rotationAxis: Z, rotationCurve: [[-1, -20], [1, 20]]}
//     EvaluatedTransparency: {alpha: [[-1, 0], [0, 1], [1, 0]]}      # beside a CanvasGroup, or with `fader`
//     EvaluatedImageColor: {color: ["#FFFFFF", "#606080"]}           # beside a graphic, or with `graphic`
//     EvaluatedGradientColor: {color: ["#FFFFFF", "#606080"]}        # beside a Gradient
//     EvaluatedAnimation: {}                                         # beside a ClipPlayer, or with `animator`
//     EvaluatedRichTextFontColorize: {colorizeFace: true, face: [...], colorizeBorder: true, border: [...]}
//     EvaluatedRichTextFontDesaturate: {desaturation: [[0, 0], [1, 1]]}

namespace game {

class CanvasGroup;
class ClipPlayer;
class Graphic;

class IAnimatedProperty {
 public:
  virtual void SetValue(float value) = 0;

 protected:
  ~IAnimatedProperty() = default;
};

/// Holds the default clip at that many seconds.
class EvaluatedAnimation final : public SceneComponent, public IAnimatedProperty {
 public:
  void Describe(Fields& fields) override;
  void SetValue(float value) override;

 private:
  Ref<ClipPlayer> animator_;
};

/// Multiplies the corners that the `Gradient` had at the first value.
class EvaluatedGradientColor final : public SceneComponent, public IAnimatedProperty {
 public:
  void Describe(Fields& fields) override;
  void SetValue(float value) override;

 private:
  ColorGradient color_;
  std::optional<CornerColors> baseCorners_;
};

/// Its object is inactive at exactly -1 and 1.
class EvaluatedImageColor final : public SceneComponent, public IAnimatedProperty {
 public:
  void Describe(Fields& fields) override;
  void SetValue(float value) override;

 private:
  ColorGradient color_;
  Ref<Graphic> graphic_;
};

enum class RotationAxis { X, Y, Z };
constexpr const char* EnumNames(RotationAxis) { return "X Y Z"; }

/// Replaces one Euler angle of its rotation in the world.
class EvaluatedRotation final : public SceneComponent, public IAnimatedProperty {
 public:
  void Describe(Fields& fields) override;
  void SetValue(float value) override;

 private:
  RotationAxis rotationAxis_ = RotationAxis::Z;
  Curve rotationCurve_ = Curve::Linear(-0.4f, -45, 0.4f, 45);
};

class EvaluatedScale final : public SceneComponent, public IAnimatedProperty {
 public:
  void Describe(Fields& fields) override;
  void SetValue(float value) override;

 private:
  Curve scalingCurve_{{{-0.4f, 0.6f, 0, 1}, {0, 1, 1, -1}, {0.4f, 0.6f, -1, 0}}};
};

/// Sets the face colour of the label beside it, and multiplies the colour that its shadow had at the first value.
class EvaluatedRichTextFontColorize final : public SceneComponent, public IAnimatedProperty {
 public:
  void Describe(Fields& fields) override;
  void OnFieldsAnimated() override { SetValue(value_); }
  float Value() const { return value_; }
  void SetValue(float value) override;

 private:
  ColorGradient border_;
  ColorGradient face_;
  float value_ = 0;
  bool colorizeFace_ = false;
  bool colorizeBorder_ = false;
  std::optional<Color> startBorderColor_;
};

/// Greys out the label beside it.
class EvaluatedRichTextFontDesaturate final : public SceneComponent, public IAnimatedProperty {
 public:
  void Describe(Fields& fields) override;
  void OnFieldsAnimated() override { SetValue(value_); }
  float Value() const { return value_; }
  void SetValue(float value) override;

 private:
  void OnCreated() override { SetValue(value_); }

  Curve desaturation_;
  float value_ = 0;
};

class EvaluatedTransparency final : public SceneComponent, public IAnimatedProperty {
 public:
  void Describe(Fields& fields) override;
  void SetValue(float value) override;

 private:
  Curve alpha_;
  Ref<CanvasGroup> fader_;
};

}  // namespace game
