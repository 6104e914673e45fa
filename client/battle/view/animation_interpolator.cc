/*
 * Plays the clip that a unit's animation component names on the player found in its loaded
 * graphic. Each loaded graphic replaces the player and the settings and triggers a refresh. A
 * value then either stops the player, starts a clip with an optional blended alternative, or only
 * adjusts the speed of the one that runs.
 */
#include "client/battle/view/animation_interpolator.h"

#include "base/log.h"
#include "client/battle/graphics/animation_initializer.h"
#include "client/battle/view/game_view_item.h"
#include "client/battle/view/graphics_interpolator.h"
#include "engine/animation/clip_player.h"
#include "engine/core/chance.h"

namespace game {

AnimationInterpolator::AnimationInterpolator(GameView& view, GameViewItem& viewItem)
    : BaseInterpolator(view, viewItem) {
  ShowOnlyChanges();
  auto& graphics = viewItem.GetInterpolator<GraphicsInterpolator>();
  graphics.GraphicLoaded.Subscribe<&AnimationInterpolator::OnGraphicLoaded>(this);
  // The graphic may have loaded before the subscription, so the handler is also called once by
  // hand. It returns at once if there is none yet.
  OnGraphicLoaded(graphics);
}

void AnimationInterpolator::OnGraphicLoaded(GraphicsInterpolator& graphics) {
  if (!graphics.Graphic()) return;
  animationInitializer_ = graphics.Graphic()->GetComponentInChildren<AnimationInitializer>();
  animationPlayer_ = graphics.Graphic()->GetComponentInChildren<ClipPlayer>();
  // The new player hasn't started anything, so forgetting the old name makes the refresh start the
  // clip even if the value is the same.
  currentAnimation_.clear();
  Refresh();
}

void AnimationInterpolator::SetValue(const AnimationComponent& value) {
  // The final value comes when the graphic has begun to die, and would stop that clip.
  if (!animationPlayer_ || !IsActive()) return;
  if (!value.CurrentAnimation()) return animationPlayer_->Stop();

  const std::string& identifier = value.CurrentAnimation()->identifier();
  // This check has to come first, because the lines below use the clip's state, the initializer
  // and its settings without testing them.
  if (!CanPlay(identifier)) return;
  // The start time counts too, so the same clip plays again when it is triggered anew. Otherwise
  // only the speed is updated, which can change while the clip runs.
  if (identifier != currentAnimation_ || value.StartTime() != currentStartTime_) StartAnimation(value);
  animationPlayer_->FindState(identifier)->Speed =
      animationInitializer_->GetAnimationSettings(identifier)->Speed * static_cast<float>(value.FinalSpeed());
}

bool AnimationInterpolator::CanPlay(const std::string& identifier) const {
  const std::string& name = animationPlayer_->Owner().Name();
  if (!animationPlayer_->HasClip(identifier)) {
    Log::Error("[AnimationInterpolator] Clip '{}' not found, for: {}", identifier, name);
  } else if (!animationInitializer_) {
    Log::Error("[AnimationInterpolator] {} is missing a 'AnimationInitializer'", name);
  } else if (!animationInitializer_->HasSettings(identifier)) {
    Log::Error("[AnimationInterpolator] Animation: '{}' has no settings in the animation initializer, for: {}",
               identifier, name);
  } else {
    return true;
  }
  return false;
}

void AnimationInterpolator::StartAnimation(const AnimationComponent& value) {
  currentAnimation_ = value.CurrentAnimation()->identifier();
  currentStartTime_ = value.StartTime();
  const auto& settings = *animationInitializer_->GetAnimationSettings(currentAnimation_);
  ClipState* main = animationPlayer_->FindState(currentAnimation_);
  ClipState* alternative = animationPlayer_->FindState(settings.AlternativeAnimation);

  // A loop starts anywhere, so that a squad doesn't march in step.
  const float start = value.IsLooping() ? Random().Value() : 0;
  // Without an alternative clip the blend is 0, which gives the main clip the full weight.
  const float blend = alternative ? static_cast<float>(value.AlternativeBlend()) : 0;
  for (ClipState& state : animationPlayer_->States()) {
    if (&state == main || &state == alternative) {
      state.SetNormalizedTime(start);
      state.Wrap = value.IsLooping() ? WrapMode::Loop : WrapMode::ClampForever;
      state.Speed = settings.Speed * static_cast<float>(value.FinalSpeed());
      // Only the heavier clip sends events, so that they don't come twice. At a blend of 0.3 that
      // is the main one, with a weight of 0.7, and from 0.5 on the alternative.
      state.SendsEvents = (&state == main) == (blend < 0.5f);
      animationPlayer_->Blend(state.Name(), &state == main ? 1 - blend : blend, settings.FadeTime);
    } else if (state.IsEnabled && state.Layer == main->Layer) {
      animationPlayer_->Blend(state.Name(), 0, settings.FadeTime);
    }
  }
}

}  // namespace game
