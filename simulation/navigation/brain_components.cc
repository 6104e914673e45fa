/*
 * Drives a brain from its component. The brain is built at the first update, and then in each
 * frame first updated and then executed, so cooldowns have moved on before the nodes decide. The
 * attack state is copied out of the brain, since clones carry the flag but no brain.
 */
#include "simulation/navigation/brain_components.h"

#include <algorithm>
#include <cstddef>

#include "simulation/combat/animation_component.h"
#include "simulation/entities/data_check.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/navigation/target_finder_components.h"

namespace game {

std::vector<const BaseNode*> BaseBrainComponent::AllNodes() const {
  return brain_ ? brain_->AllNodes() : std::vector<const BaseNode*>();
}

void BaseBrainComponent::Check(DataCheck* check) const { RequireTargetFinder(check); }

void BaseBrainComponent::Update() {
  if (!brain_) brain_ = CreateBrain();
  // Its nodes are asked one after the other. Waiting for the memory of all of them at once takes much less time.
  const auto* memory = reinterpret_cast<const std::byte*>(brain_.get());
  // One prefetch per 64 bytes, a common cache line size. The size of UnitBrain serves for smaller
  // brains too, as a prefetch past the end doesn't fault.
  for (size_t place = 0; place < sizeof(UnitBrain); place += 64) __builtin_prefetch(memory + place);
  brain_->Update();
  brain_->Execute();
  // Compared after Execute, which is where an attack starts or ends.
  if (brain_->IsAttacking() == isAttacking_) return;
  isAttacking_ = brain_->IsAttacking();
  Changed.Raise(this);
}

void UnitBrainComponent::Check(DataCheck* check) const {
  BaseBrainComponent::Check(check);
  const Entity& unit = check->Unit();
  if (unit.HasComponent<NavigationAgentComponent>()) RequireAnimation(check, "", "move");
  if (IsActivating(&unit) && unit.HasComponent<AnimationComponent>()) RequireAnimation(check, "", "idle");
}

std::unique_ptr<BaseBrain> UnitBrainComponent::CreateBrain() {
  // An interval below one becomes one, which tests the line of fire in every frame.
  return std::make_unique<UnitBrain>(Owner(), std::max(1, CanHitCheckInterval()), Recorder(), PhysicsSystem());
}

std::unique_ptr<BaseBrain> TriggerBrainComponent::CreateBrain() {
  return std::make_unique<TriggerBrain>(Owner(), Recorder());
}

}  // namespace game
