/*
 * Update counts the cooldown down, then DoExecute starts an attack once the rest of it fits into
 * the frame. Attacks and turns aren't carried out at once but recorded for a time in the frame.
 */
#include "simulation/navigation/attack_target_node.h"

#include "simulation/combat/capabilities.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"
#include "simulation/physics/transform_component.h"

namespace game {

AttackTargetNode::AttackTargetNode(const char* name, Entity* self, const BrainData* data, Recorder* recorder,
                                   Manner manner)
    : LeafNode(name, self, recorder),
      data_(data),
      attackComponent_(self->TryGetComponent<IAttackComponent>()),
      manner_(manner) {}

bool AttackTargetNode::Interuptable() const {
  return manner_.InteruptableDuringAttack || attackCooldown_ <= ScaledFrameDuration();
}

void AttackTargetNode::Update() { attackCooldown_ = Fixed::Max(0, attackCooldown_ - ScaledFrameDuration()); }

NodeResult AttackTargetNode::DoExecute() {
  if (!attackComponent_) return NodeResult::Failure;
  if (data_->Target && IsAlive(data_->Target)) {
    // The target may change or vanish before the frame ends, so FaceTarget checks it again.
    if (manner_.FaceAttacker) recorder_->Record(recorder_->FrameEndTime(), [this] { FaceTarget(); });
    if (attackCooldown_ <= ScaledFrameDuration()) {
      const Attack attack = attackComponent_->CreateAttack(data_->Target);
      // With 0.04 of the cooldown left in a frame of 0.1, the attack is recorded for 0.04 after
      // the current time.
      recorder_->Record(recorder_->CurrentTime() + attackCooldown_, attack.Execute);
      attackCooldown_ = attack.Duration;
    }
  } else if (manner_.InteruptableDuringAttack || attackCooldown_ <= Fixed::SmallNumber) {
    attackComponent_->Interrupt();
  }
  // Stays Running without a target until the cooldown is over, so an attack that has begun keeps
  // its time.
  return attackCooldown_ > Fixed::SmallNumber ? NodeResult::Running : NodeResult::Failure;
}

// Reached only while running, which DoExecute rules out without an attack component. The cooldown
// stays, so an interruption doesn't bring the next attack forward.
void AttackTargetNode::DoInterrupt() { attackComponent_->Interrupt(); }

void AttackTargetNode::FaceTarget() {
  // What disposed itself, such as a mine that went off, has no place any more.
  if (!data_->Target || !data_->Target->HasComponent<TransformComponent>()) return;
  // The height is dropped, so the unit doesn't tilt towards a higher or lower target.
  const Fixed3 way = (GetPosition(data_->Target) - GetPosition(self_)).X0Z();
  // Most fight on the spot, so they face their target already.
  if (way == Fixed3::Zero || (way == facedWay_ && GetRotation(self_) == facedRotation_)) return;
  SetForward(self_, way.Normalized());
  facedWay_ = way;
  facedRotation_ = GetRotation(self_);
}

}  // namespace game
