#pragma once

#include "engine/scene/scene_component.h"

namespace game {

class AnimatedProgressBase;

/// Keeps the button on its object unusable for a while after it starts, so that nobody confirms without reading.
///
///     ButtonDisabler:
///       disabledDuration: 2                        # unscaled seconds; by default it does nothing
///       graphicsTemplate: kit/button_wait.yaml     # a progress display that fills up over the button meanwhile
class ButtonDisabler final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  float DisabledDuration() const { return disabledDuration_; }
  /// While it is holding the button, this starts the time again, or with 0 or less ends it. It never begins to hold.
  void SetDisabledDuration(float seconds);

 private:
  void OnStart() override;
  void OnFrame() override;
  void StartDisabling();
  void EndDisabling();
  void RemoveGraphics();

  float disabledDuration_ = -1;
  Ref<AnimatedProgressBase> graphicsTemplate_;

  Ref<AnimatedProgressBase> graphicsInstance_;
  double timePassed_ = 0;
  bool isRunning_ = false;
};

}  // namespace game
