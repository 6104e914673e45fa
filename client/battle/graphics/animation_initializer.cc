#include "client/battle/graphics/animation_initializer.h"

#include <algorithm>

#include "engine/animation/clip_player.h"
#include "engine/assets/codecs.h"
#include "simulation/combat/animation_component.h"
#include "simulation/math/stored_fixed.h"

namespace game {

void AnimationInitializer::AnimationSettings::Describe(Fields& fields) {
  fields.Add("identifier", Identifier);
  fields.Add("alternativeAnimation", AlternativeAnimation);
  fields.Add("speed", Speed);
  fields.Add("fadeTime", FadeTime);
}

void AnimationInitializer::Describe(Fields& fields) { fields.Add("settings", settings_); }

const AnimationInitializer::AnimationSettings* AnimationInitializer::GetAnimationSettings(std::string_view id) const {
  const auto found = std::ranges::find(settings_, id, &AnimationSettings::Identifier);
  return found == settings_.end() ? nullptr : &*found;
}

void AnimationInitializer::AutoInit() {
  animationPlayer_ = GetComponent<ClipPlayer>();
  if (!animationPlayer_) return;
  for (const ClipState& state : animationPlayer_->States()) {
    const bool isAlternative =
        std::ranges::count(settings_, state.Name(), &AnimationSettings::AlternativeAnimation) > 0;
    if (!isAlternative && !HasSettings(state.Name())) settings_.push_back({state.Name()});
  }
  std::ranges::stable_sort(settings_, {}, &AnimationSettings::Identifier);
}

core::AnimationData AnimationInitializer::Modify(core::AnimationData data) const {
  const AnimationSettings* settings = GetAnimationSettings(data.identifier());
  if (data.identifier().empty() || !settings) return data;
  const Fixed speed(settings->Speed);
  *data.mutable_sduration() = ToStored(speed == 0 ? Fixed::MaxValue : GetDuration(data) / speed);
  return data;
}

void AnimationInitializer::OnEnabled() {
  if (!animationPlayer_) return;
  for (ClipState& state : animationPlayer_->States()) {
    if (const AnimationSettings* settings = GetAnimationSettings(state.Name())) state.Speed = settings->Speed;
  }
}

}  // namespace game
