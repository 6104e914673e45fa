#pragma once

#include "simulation/math/fixed_vectors.h"
#include "simulation/navigation/leaf_nodes.h"

namespace game {

class IAttackComponent;

/// Attacks the target repeatedly. Returns Running while an attack lasts, and Failure otherwise.
class AttackTargetNode final : public LeafNode {
 public:
  struct Manner {
    /// Whether other nodes may interrupt an attack. If not, the unit does nothing else until the attack ends.
    bool InteruptableDuringAttack = false;
    bool FaceAttacker = false;  // turns the unit to face its target
  };

  AttackTargetNode(const char* name, Entity* self, const BrainData* data, Recorder* recorder, Manner manner);

  /// The time until the next attack may start, in the unit's scaled time.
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
  // The last way to a target that the unit turned to, and the rotation that this gave it.
  Fixed3 facedWay_;
  Fixed3 facedRotation_;
};

}  // namespace game
