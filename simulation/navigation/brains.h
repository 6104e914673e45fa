// The behaviour trees of units, turrets and trigger units. A brain is built at its component's first update, and is
// never serialised or cloned.
#pragma once

#include "simulation/navigation/attack_target_node.h"
#include "simulation/navigation/leaf_nodes.h"
#include "simulation/navigation/move_to_target_node.h"

namespace game {

class IBrain {
 public:
  /// All nodes of the tree, parents before children. Empty until the tree is built.
  virtual std::vector<const BaseNode*> AllNodes() const = 0;
};

class ICombatBrainComponent : public IBrain {
 public:
  virtual bool IsAttacking() const = 0;
};

/// The base of all brains, with the nodes that they share: find a target, attack it, and do nothing while stunned. A
/// brain is the top node of its own tree.
class BaseBrain : public BaseNode, public IBrain {
 public:
  bool IsAttacking() const { return attackTarget_.IsRunning(); }
  Fixed AttackCooldown() const { return attackTarget_.AttackCooldown(); }

  std::span<BaseNode* const> ChildNodes() const override { return {&rootNode_, 1}; }
  std::vector<const BaseNode*> AllNodes() const override;

  void Update() override { rootNode_->Update(); }

 protected:
  /// Throws if the owner has no target finder.
  BaseBrain(const char* name, Entity* owner, Recorder* recorder, AttackTargetNode::Manner mannerOfAttack);

  BrainData data_;
  BaseNode* rootNode_ = nullptr;  // set by the derived class

  StunnedNode stunned_;
  FindTargetNode findTarget_;
  AttackTargetNode attackTarget_;

 private:
  NodeResult DoExecute() override;
  void DoInterrupt() override { rootNode_->Interrupt(); }

  Entity* owner_;
  Recorder* recorder_;
};

class UnitBrain final : public BaseBrain {
 public:
  UnitBrain(Entity* owner, int32_t canHitCheckInterval, Recorder* recorder, const PhysicsSystem* physics);

 private:
  ActivatingNode activating_;
  MoveToTargetNode moveToTarget_;
  SequenceNode offence_;
  IdleNode idle_;
  SelectorNode selector_;
};

class TurretBrain final : public BaseBrain {
 public:
  TurretBrain(Entity* owner, Recorder* recorder, Fixed inactivePitch);

 private:
  AimAtTargetNode aimAtTarget_;
  SequenceNode offence_;
  TurretIdleNode idle_;
  SelectorNode selector_;
};

class TriggerBrain final : public BaseBrain {
 public:
  TriggerBrain(Entity* owner, Recorder* recorder);

 private:
  SequenceNode offence_;
  IdleNode idle_;
  SelectorNode selector_;
};

}  // namespace game
