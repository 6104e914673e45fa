#include "simulation/navigation/brain_components.h"

#include <algorithm>

namespace game {

std::vector<const BaseNode*> BaseBrainComponent::AllNodes() const {
  return brain_ ? brain_->AllNodes() : std::vector<const BaseNode*>();
}

void BaseBrainComponent::Update() {
  if (!brain_) brain_ = CreateBrain();
  brain_->Update();
  brain_->Execute();
  if (brain_->IsAttacking() == isAttacking_) return;
  isAttacking_ = brain_->IsAttacking();
  Changed.Raise(this);
}

std::unique_ptr<BaseBrain> UnitBrainComponent::CreateBrain() {
  return std::make_unique<UnitBrain>(Owner(), std::max(1, CanHitCheckInterval()), Recorder(), PhysicsSystem());
}

std::unique_ptr<BaseBrain> TriggerBrainComponent::CreateBrain() {
  return std::make_unique<TriggerBrain>(Owner(), Recorder());
}

}  // namespace game
