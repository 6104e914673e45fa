// The components by which entities have brains. A turret has its own.
#pragma once

#include <memory>

#include "schemas/navigation.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/capabilities.h"
#include "simulation/navigation/brains.h"

namespace game {

/// Lets its brain think once in every frame, and tells when it begins and stops to attack.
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
  /// In reach of its target, the unit tests the line of fire in one frame out of so many.
  int32_t CanHitCheckInterval() const { return Stored().canhitcheckinterval(); }

  void Check(DataCheck* check) const override;

 private:
  std::unique_ptr<BaseBrain> CreateBrain() override;
};

/// Lets something attack that neither walks nor aims.
class TriggerBrainComponent final
    : public ComponentOf<TriggerBrainComponent, core::TriggerBrainComponent, BaseBrainComponent> {
 private:
  std::unique_ptr<BaseBrain> CreateBrain() override;
};

}  // namespace game
