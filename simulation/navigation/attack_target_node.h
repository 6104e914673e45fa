#pragma once

#include "simulation/navigation/leaf_nodes.h"

namespace game {

class IAttackComponent;

/// Attacks the target again and again. It is running as long as an attack lasts, and fails otherwise.
class AttackTargetNode final : public LeafNode {
 public:
  struct Manner {
    /// May give up an attack for something else. Otherwise the unit does nothing else until the attack is over.
    bool InteruptableDuringAttack = false;
    bool FaceAttacker = false;  // turns the unit to its target
  };

  AttackTargetNode(const char* name, Entity* self, const BrainData* data, Recorder* recorder, Manner manner);

  /// Until the next attack may begin, in the unit's own time.
  Fixed AttackCooldown() const { return attackCooldown_; }

  bool Interuptable() const override;
  void Update() override;

 private:
  NodeResult DoExecute() override;
  void DoInterrupt() override;
  void FaceTarget();

  const BrainData* data_;
  IAttackComponent* attackComponent_;
  Manner manner_;
  Fixed attackCooldown_;
};

}  // namespace game
