#include "simulation/navigation/jump_component.h"

#include <stdexcept>

#include "simulation/combat/animation_component.h"
#include "simulation/entities/data_check.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"
#include "simulation/navigation/navigation_agent_component.h"

namespace game {

namespace {

constexpr const char* JUMP_ANIMATION = "jump";
constexpr const char* FLY_ANIMATION_UP = "fly_up";
constexpr const char* FLY_ANIMATION_DOWN = "fly_down";
constexpr const char* LAND_ANIMATION = "land";
constexpr Fixed LAND_FADE_TIME = Fixed::One / 10;
constexpr Fixed FLY_DOWN_PROGRESS = Fixed::One / 3;

}  // namespace

void JumpComponent::Check(DataCheck* check) const {
  check->Require(Speed() != 0, "sSpeed", "is zero");
  bool isPassed = false;
  bool isAgentLater = false;
  for (const Component* component : check->Unit().GetComponents<Component>()) {
    isPassed = isPassed || component == this;
    isAgentLater = isAgentLater || (isPassed && component->Type().Is(component_type<NavigationAgentComponent>));
  }
  check->Advise(!isAgentLater, "",
                "stands before the NavigationAgentComponent, which would push it off walls in mid-jump");
  for (const char* animation : {JUMP_ANIMATION, FLY_ANIMATION_UP, FLY_ANIMATION_DOWN, LAND_ANIMATION}) {
    RequireAnimation(check, "", animation);
  }
}

void JumpComponent::Jump(const Fixed2& target) {
  if (isJumping_) throw std::runtime_error("[JumpComponent] Unable to jump: Allready jumping");
  isJumping_ = true;
  startPoint_ = GetPosition(Owner()).XZ();
  endPoint_ = target;
  startTime_ = Recorder()->FrameEndTime();
  duration_ = (endPoint_ - startPoint_).Magnitude() / Speed();
  Recorder()->Record(Recorder()->CurrentTime(), [this] { PlayAnimation(Owner(), JUMP_ANIMATION); });
}

void JumpComponent::Update() {
  if (isJumping_) Recorder()->Record(Recorder()->FrameEndTime(), [this] { Step(); });
}

void JumpComponent::Step() {
  Entity* unit = Owner();
  const Fixed time = Recorder()->CurrentTime() - startTime_;
  SetRotation(unit, {0, Fixed2::SignedAngle(Fixed2::Up, endPoint_ - startPoint_), 0});
  if (time >= ChargeTime() + duration_ + LandTime()) {
    isJumping_ = false;
    return;
  }

  // A jump on the spot has no flight.
  const Fixed progress = duration_ == 0 ? 1 : Fixed::Clamp01((time - ChargeTime()) / duration_);
  if (time >= ChargeTime()) {
    const Fixed2 ground = Fixed2::Lerp(startPoint_, endPoint_, progress);
    SetPosition(unit, {ground.X, GetJumpHeight(progress), ground.Y});
  }
  const char* animation = AnimationAt(time, progress);
  if (!IsPlayingAnimation(unit, animation)) PlayAnimation(unit, animation);
}

const char* JumpComponent::AnimationAt(Fixed time, Fixed progress) const {
  if (time < ChargeTime()) return JUMP_ANIMATION;
  if (time >= ChargeTime() + duration_ - LAND_FADE_TIME) return LAND_ANIMATION;
  return progress < FLY_DOWN_PROGRESS ? FLY_ANIMATION_UP : FLY_ANIMATION_DOWN;
}

Fixed JumpComponent::GetJumpHeight(Fixed progress) const {
  const Fixed angle = Fixed::Pi * progress;
  return Height() * Fixed::Sin(angle + Fixed::One / 5 * Fixed::Sin(angle));
}

}  // namespace game
