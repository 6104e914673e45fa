#pragma once

#include "engine/canvas/canvas_group.h"

//     Scrollbar: {handle: Handle}
//     CanvasGroup: {}                  # or the one that `fadingRoot` names, or the nearest above it
//     ScrollbarHider: {initialWaitUntilHiding: 1.5, hideThreshold: 0.5, hideDuration: 0.4}

namespace game {

/// Fades the scroll bar beside it out when it has been still for a while, and shows it whenever it moves.
class ScrollbarHider final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnEnabled() override;
  void OnDisabled() override;

  void OnValueChanged(float value);
  void ShowFor(float seconds);

  Ref<CanvasGroup> fadingRoot_;
  float initialWaitUntilHiding_ = 1.5f;
  float hideThreshold_ = 0.5f;
  float hideDuration_ = 0.4f;
  bool hasSkippedInitialValue_ = false;
};

}  // namespace game
