// Show a value against a maximum, at once or animated. Both classes have these fields, and each part is optional:
//
//     AnimatedProgressBar:                     # reads "620/1,000"
//       progressText: Amount                   # a Label
//       progressFill: Fill                     # an Image of the type Filled
//       progressFillNormalColor: "#4A9CFF"     # these two, and the same for `progressText`
//       progressFillMaxColor: "#6CD040"
//       progressAnimationDuration: 0.7
//       maxIndicator: Sparkle                  # only the bar has this; active while it is full
//
//     AnimatedProgressCountdown: {progressText: Seconds}    # reads what is left to the maximum
#pragma once

#include <optional>
#include <string>
#include <utility>

#include "engine/math/color.h"
#include "engine/scene/scene_component.h"

namespace game {

class Image;
class Label;

class IProgressDisplay {
 public:
  virtual void SetProgress(float value, float max) = 0;

 protected:
  ~IProgressDisplay() = default;
};

class AnimatedProgressBase : public SceneComponent, public IProgressDisplay {
 public:
  void Describe(Fields& fields) override;

  /// Ends a running animation.
  void SetProgress(float value, float max) override;
  /// A positive duration also holds for later animations. While it is inactive or disabled, it shows the end at once.
  void SetProgressAnimated(float from, float to, float max, float duration = -1);

 protected:
  virtual void UpdateProgress(float progress) = 0;
  /// Draws fill and colours, and a label with the number and, if there is one, the total.
  void Draw(float progress, int number, std::optional<int> total);
  bool IsFull(float progress) const { return progress > maxValue_ - 0.05f; }

  float maxValue_ = -1;

 private:
  void OnDisabled() override;

  float progressAnimationDuration_ = 0.7f;
  Ref<Label> progressText_;
  Color progressTextNormalColor_ = WHITE;
  Color progressTextMaxColor_ = WHITE;
  Ref<Image> progressFill_;
  Color progressFillNormalColor_{0, 0, 0, 1};
  Color progressFillMaxColor_{0, 1, 0, 1};

  std::optional<std::pair<int, std::optional<int>>> shownNumbers_;
  std::optional<float> animateTo_;  // until an animation has got there
  RoutineHandle animationRoutine_;
};

class AnimatedProgressBar final : public AnimatedProgressBase {
 public:
  void Describe(Fields& fields) override;

 private:
  void UpdateProgress(float progress) override;

  Ref<SceneObject> maxIndicator_;
};

class AnimatedProgressCountdown final : public AnimatedProgressBase {
  void UpdateProgress(float progress) override;
};

}  // namespace game
