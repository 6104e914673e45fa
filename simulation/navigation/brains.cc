/*
 * Assembles the trees from nodes that are members of the brain. The nodes share data_, through
 * which the target passes from one to the next, and point at each other, so a brain must stay
 * where it was built. In each selector the order of the children is their priority.
 */
#include "simulation/navigation/brains.h"

#include <fmt/format.h>

#include <stdexcept>

#include "base/log.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"
#include "simulation/navigation/target_finder_components.h"

namespace game {

namespace {

BaseTargetFinder* GetTargetFinder(const Entity* owner) {
  if (auto* finder = owner->TryGetComponent<BaseTargetFinder>()) return finder;
  throw std::runtime_error(
      fmt::format("[UnitBrain] Entity '{0}-{1}' is missing a target-finder", GetDebugName(owner), owner->UID()));
}

// Parents come first: a TriggerBrain gives itself, Main Selector, Stunned, Standard Offence
// Sequence, Find Target, Attack Target, Idle.
void AddNodes(const BaseNode* node, std::vector<const BaseNode*>* nodes) {
  nodes->push_back(node);
  for (const BaseNode* child : node->ChildNodes()) AddNodes(child, nodes);
}

}  // namespace

BaseBrain::BaseBrain(const char* name, Entity* owner, Recorder* recorder, AttackTargetNode::Manner mannerOfAttack)
    : BaseNode(name),
      stunned_("Stunned", owner, recorder),
      findTarget_("Find Target", &data_, GetTargetFinder(owner)),
      attackTarget_("Attack Target", owner, &data_, recorder, mannerOfAttack),
      owner_(owner),
      recorder_(recorder) {}

std::vector<const BaseNode*> BaseBrain::AllNodes() const {
  std::vector<const BaseNode*> nodes;
  AddNodes(this, &nodes);
  return nodes;
}

NodeResult BaseBrain::DoExecute() {
  const NodeResult result = rootNode_->Execute();
  // The root is a selector, so Failure means that each of its children failed, idling included.
  if (result == NodeResult::Failure) {
    Log::Error("[Brain] No valid brain state found for {}! ({})", GetDebugName(owner_), recorder_->CurrentFrame());
  }
  return result;
}

// An attack isn't interruptable here, so offence_ executes it before it looks for a target or
// moves. The selector still asks activating_ and stunned_ first, since offence_ itself is
// interruptable, and either can break the attack off.
UnitBrain::UnitBrain(Entity* owner, int32_t canHitCheckInterval, Recorder* recorder, const PhysicsSystem* physics)
    : BaseBrain("Unit Brain", owner, recorder, {.FaceAttacker = true}),
      activating_("Activating", owner, recorder),
      moveToTarget_("Move to Target", owner, &data_, GetAttackRange(owner), canHitCheckInterval, recorder, physics),
      offence_("Standard Offence Sequence", {&findTarget_, &moveToTarget_, &attackTarget_}),
      idle_("Idle", owner, recorder),
      selector_("Voluntary Selector", {&activating_, &stunned_, &offence_, &idle_}) {
  // Set here, as the base is constructed before selector_. It must be set before the first Update
  // or Execute.
  rootNode_ = &selector_;
}

// Finding and aiming go on during an attack. If either doesn't succeed, the sequence ends there
// and interrupts the attack.
TurretBrain::TurretBrain(Entity* owner, Recorder* recorder, Fixed inactivePitch)
    : BaseBrain("Turret Brain", owner, recorder, {.InteruptableDuringAttack = true}),
      aimAtTarget_("Aim at Target", owner, &data_, recorder),
      offence_("Standard Offence Sequence", {&findTarget_, &aimAtTarget_, &attackTarget_}),
      idle_("Idle", owner, recorder, inactivePitch),
      selector_("Main Selector", {&stunned_, &offence_, &idle_}) {
  rootNode_ = &selector_;
}

// Has no node between finding and attacking, so a target is attacked in the frame in which it is
// found.
TriggerBrain::TriggerBrain(Entity* owner, Recorder* recorder)
    : BaseBrain("TriggerBrain Brain", owner, recorder, {}),
      offence_("Standard Offence Sequence", {&findTarget_, &attackTarget_}),
      idle_("Idle", owner, recorder),
      selector_("Main Selector", {&stunned_, &offence_, &idle_}) {
  rootNode_ = &selector_;
}

}  // namespace game
