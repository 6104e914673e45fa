#include "simulation/navigation/leaf_nodes.h"

#include "simulation/combat/animation_component.h"
#include "simulation/combat/turret_component.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"
#include "simulation/navigation/target_finder_components.h"

namespace game {

namespace {

const std::string ACTIVATING_ANIMATION = "idle";
const std::string STUNNED_ANIMATION = "stunned";
const std::string IDLE_ANIMATION = "idle";
constexpr Fixed TIME_BEFORE_POWERDOWN = 3;

}  // namespace

Fixed LeafNode::ScaledFrameDuration() const { return recorder_->FrameDuration() * GetTimeScale(self_); }

NodeResult FindTargetNode::DoExecute() {
  targetFinder_->Update();
  data_->Target = targetFinder_->CurrentTarget();
  return data_->Target ? NodeResult::Success : NodeResult::Failure;
}

AimAtTargetNode::AimAtTargetNode(const char* name, Entity* self, const BrainData* data, Recorder* recorder)
    : LeafNode(name, self, recorder), data_(data), aimable_(self->TryGetComponent<IAimable>()) {}

NodeResult AimAtTargetNode::DoExecute() {
  if (!data_->Target || !aimable_) return NodeResult::Failure;
  return aimable_->AimAt(data_->Target, ScaledFrameDuration()) ? NodeResult::Success : NodeResult::Running;
}

AnimatedNode::AnimatedNode(const char* name, Entity* self, Recorder* recorder)
    : LeafNode(name, self, recorder), animations_(self->TryGetComponent<AnimationComponent>()) {}

void AnimatedNode::PlayIfThere(const std::string& animation) {
  if (animations_->HasAnimation(animation)) animations_->PlayAnimation(animation);
}

NodeResult ActivatingNode::DoExecute() {
  if (!IsActivating(self_)) return NodeResult::Failure;
  if (animations_) {
    recorder_->Record(recorder_->CurrentTime(), [this] { animations_->PlayAnimation(ACTIVATING_ANIMATION); });
  }
  return NodeResult::Success;
}

NodeResult StunnedNode::DoExecute() {
  if (!IsStunned(self_)) return NodeResult::Failure;
  if (animations_) recorder_->Record(recorder_->CurrentTime(), [this] { PlayIfThere(STUNNED_ANIMATION); });
  return NodeResult::Success;
}

NodeResult IdleNode::DoExecute() {
  recorder_->Record(recorder_->CurrentTime(), [this] {
    // Stand upright: the unit may still be tilted from its last attack.
    SetRotation(self_, {0, GetRotation(self_).Y, 0});
    if (animations_) PlayIfThere(IDLE_ANIMATION);
  });
  return NodeResult::Running;
}

TurretIdleNode::TurretIdleNode(const char* name, Entity* self, Recorder* recorder, Fixed inactiveTargetPitch)
    : LeafNode(name, self, recorder),
      turret_(self->TryGetComponent<TurretComponent>()),
      inactiveTargetPitch_(inactiveTargetPitch) {}

NodeResult TurretIdleNode::DoExecute() {
  idleTime_ += recorder_->FrameDuration();
  if (idleTime_ > TIME_BEFORE_POWERDOWN && turret_) {
    // In the first frame after the clock was reset, this is more than the frame's duration.
    const Fixed deltaTime = (recorder_->FrameEndTime() - recorder_->CurrentTime()) * GetTimeScale(self_);
    turret_->RotateTowards(GetRotation(self_).Y, inactiveTargetPitch_, deltaTime);
  }
  return NodeResult::Running;
}

}  // namespace game
