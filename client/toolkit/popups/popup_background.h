#pragma once

#include "engine/canvas/canvas_group.h"
#include "engine/core/clock.h"

namespace game {

class UIScreen;

/// Shows the `CanvasGroup` on its object only while its screen is the active one, so that the backgrounds of stacked
/// popups don't add up.
///
///     PopupBackground: {fadeDuration: 0.15}      # in unscaled seconds; by default it switches at once
class PopupBackground final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override;
  void OnFrame() override { Fade(Time().UnscaledDeltaTime()); }
  void Fade(float seconds);

  float fadeDuration_ = 0;

  Ref<UIScreen> screen_;
  Ref<CanvasGroup> fader_;
};

}  // namespace game
