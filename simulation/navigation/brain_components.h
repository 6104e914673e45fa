// The components that give entities a brain. TurretComponent has its own brain.
#pragma once

#include <memory>

#include "schemas/navigation.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/capabilities.h"
#include "simulation/navigation/brains.h"

namespace game {

/// Runs its brain once a frame, and raises Changed when the brain starts or stops attacking.
class BaseBrainComponent : public Component,
                           public ICombatBrainComponent,
                           public IObservable,
                           public IRecordable,
                           public IViewComponent {
 public:
  bool IsAttacking() const override { return isAttacking_; }
  std::vector<const BaseNode*> AllNodes() const override;

  void Check(DataCheck* check) const override;
  void Update() override;

 protected:
  using Component::Component;
  void CopyBase(const BaseBrainComponent& from) { isAttacking_ = from.isAttacking_; }

 private:
  virtual std::unique_ptr<BaseBrain> CreateBrain() = 0;

  std::unique_ptr<BaseBrain> brain_;
  bool isAttacking_ = false;
};

/// Lets a unit find, follow and attack its targets.
class UnitBrainComponent final : public ComponentOf<UnitBrainComponent, core::UnitBrainComponent, BaseBrainComponent>,
                                 public IPhysicsInteractor {
 public:
  /// While the target is in range, the line of fire is tested once in this many frames.
  int32_t CanHitCheckInterval() const { return Stored().canhitcheckinterval(); }

  void Check(DataCheck* check) const override;

 private:
  std::unique_ptr<BaseBrain> CreateBrain() override;
};

/// The brain of an entity that attacks without walking or aiming.
class TriggerBrainComponent final
    : public ComponentOf<TriggerBrainComponent, core::TriggerBrainComponent, BaseBrainComponent> {
 private:
  std::unique_ptr<BaseBrain> CreateBrain() override;
};

}  // namespace game
