#pragma once

// Components that turn one number, usually from a `CarouselAnimator`, into a look. Curves are read at the number, and
// colour gradients at its absolute value.
//
//     EvaluatedScale: {scalingCurve: [[-1, 0.6], [0, 1], [1, 0.6]]}
//     EvaluatedTransparency: {alpha: [[-1, 0], [0, 1], [1, 0]]}      # beside a CanvasGroup, or with `fader`
//     EvaluatedImageColor: {color: ["#FFFFFF", "#606080"]}           # beside a graphic, or with `graphic`; hidden at 1
//     EvaluatedAnimation: {}      # holds the ClipPlayer beside it, or its `animator`, at that many seconds

namespace game {

class ClassRegistry;

class IAnimatedProperty {
 public:
  virtual void SetValue(float value) = 0;

 protected:
  ~IAnimatedProperty() = default;
};

void RegisterEvaluatedProperties(ClassRegistry& classes);

}  // namespace game
