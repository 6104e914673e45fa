#include "simulation/combat/animation_component.h"

#include <fmt/format.h>

#include "simulation/entities/data_check.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"
#include "simulation/math/stored_fixed.h"

namespace game {

Fixed GetDuration(const core::AnimationData& clip) { return ToFixed(clip.sduration()); }

Fixed GetSpeedMultiplierToPlayAnimationIn(const core::AnimationData& clip, Fixed seconds) {
  return seconds <= 0 ? Fixed::BigNumber : GetDuration(clip) / seconds;
}

void RequireAnimation(DataCheck* check, const std::string& field, const std::string& animation) {
  const auto* animations = check->Unit().TryGetComponent<AnimationComponent>();
  check->Require(animations && animations->HasAnimation(animation), field,
                 fmt::format("needs the animation '{}'", animation));
}

bool AnimationComponent::IsPlaying(const std::string& animationId) const {
  return current_ >= 0 && CurrentAnimation()->identifier() == animationId;
}

const core::AnimationData* AnimationComponent::PlayAnimation(const std::string& animationId, Fixed alternativeBlend,
                                                             Fixed clipSpeed) {
  alternativeBlend_ = alternativeBlend;
  clipSpeed_ = clipSpeed;
  const int index = Require(animationId);
  if (index != current_ || !IsLooping()) SetCurrentAnimation(index);
  AdvanceTime(Recorder()->FrameEndTime() - Recorder()->CurrentTime());
  return &Stored().animations(index);
}

const core::AnimationData* AnimationComponent::PlayAnimationIn(Fixed duration, const std::string& animationId,
                                                               Fixed alternativeBlend) {
  const Fixed clipSpeed = GetSpeedMultiplierToPlayAnimationIn(*GetAnimation(animationId), duration);
  return PlayAnimation(animationId, alternativeBlend, clipSpeed);
}

void AnimationComponent::Stop() {
  if (current_ >= 0) SetCurrentAnimation(-1);
}

void AnimationComponent::Stop(const std::string& animationId) {
  if (IsPlaying(animationId)) Stop();
}

void AnimationComponent::Update() { AdvanceTime(Recorder()->FrameDuration()); }

void AnimationComponent::AdvanceTime(Fixed deltaTime) {
  const Fixed speed = GetTimeScale(Owner()) * clipSpeed_;
  if (!Fixed::Aprox(speed, finalSpeed_)) {
    finalSpeed_ = speed;
    Changed.Raise(this);
  }
  const core::AnimationData* clip = CurrentAnimation();
  if (!clip) {
    normalizedTime_ = 0;
    return;
  }
  const Fixed start = normalizedTime_;
  normalizedTime_ = start + (deltaTime * finalSpeed_) / Fixed::Max(GetDuration(*clip), Fixed::SmallNumber);
  ProcessTriggers(clip, start, normalizedTime_);
  if (normalizedTime_ < 1) return;
  if (IsLooping()) {
    normalizedTime_ = normalizedTime_ % 1;
  } else if (!clip->clamp()) {
    Stop();
  }
}

void AnimationComponent::ProcessTriggers(const core::AnimationData* clip, Fixed start, Fixed end) {
  for (const core::AnimationTrigger& trigger : clip->triggers()) {
    const Fixed time = ToFixed(trigger.stime());
    if (time <= start || time > end) continue;
    // This scales by the whole frame, even for a clip that started mid-frame. Such a trigger fires late, possibly in
    // the next frame. Don't fix this: recorded matches depend on it.
    const Fixed moment = Recorder()->CurrentTime() + Recorder()->FrameDuration() * Fixed::InverseLerp(time, start, end);
    Recorder()->Record(moment, [this, clip, fired = &trigger] { TriggerFired.Raise(this, clip, fired); });
  }
}

void AnimationComponent::SetCurrentAnimation(int index) {
  const core::AnimationData* previous = CurrentAnimation();
  current_ = index;
  startTime_ = Recorder() ? Recorder()->CurrentTime() : 0;
  normalizedTime_ = 0;
  AnimationChanged.Raise(this, previous);
  Changed.Raise(this);
}

int AnimationComponent::Find(const std::string& name) const {
  for (int i = 0; i < Stored().animations_size(); ++i) {
    if (Stored().animations(i).identifier() == name) return i;
  }
  return -1;
}

int AnimationComponent::Require(const std::string& name) const {
  const int index = Find(name);
  if (index < 0) throw std::runtime_error(fmt::format("Animation with id {} not found.", name));
  return index;
}

void AnimationComponent::CopyRuntime(const AnimationComponent& from) {
  current_ = from.current_;
  startTime_ = from.startTime_;
  normalizedTime_ = from.normalizedTime_;
  alternativeBlend_ = from.alternativeBlend_;
  clipSpeed_ = from.clipSpeed_;
  finalSpeed_ = from.finalSpeed_;
}

}  // namespace game
