#pragma once

#include <string>

#include "client/battle/view/base_interpolator.h"
#include "simulation/combat/animation_component.h"

namespace game {

class AnimationInitializer;
class ClipPlayer;
class GraphicsInterpolator;

/// Plays the clip of the same name as the simulation's current animation, on the graphic's first `ClipPlayer`.
class AnimationInterpolator final : public BaseInterpolator<AnimationComponent> {
 public:
  AnimationInterpolator(GameView& view, GameViewItem& viewItem);

 private:
  void SetValue(const AnimationComponent& value) override;
  void OnGraphicLoaded(GraphicsInterpolator& graphics);
  bool CanPlay(const std::string& identifier) const;
  void StartAnimation(const AnimationComponent& value);

  Ref<AnimationInitializer> animationInitializer_;
  Ref<ClipPlayer> animationPlayer_;
  std::string currentAnimation_;
  Fixed currentStartTime_;
};

}  // namespace game
