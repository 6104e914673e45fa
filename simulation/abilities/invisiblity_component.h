#pragma once

#include "schemas/abilities.pb.h"
#include "simulation/abilities/hit_observer.h"
#include "simulation/abilities/timed_components.h"

namespace game {

/// Makes its unit untargetable. Dealing a hit reveals the unit for a while.
class InvisiblityComponent final
    : public ComponentOf<InvisiblityComponent, core::InvisiblityComponent, BaseStatusEffect>,
      public HitObserver,
      public IObservable {
 public:
  /// Seconds since the last hit, in the unit's scaled time.
  static constexpr Fixed TIME_TO_BECOME_INVISIBLE = 2;

  bool Invisible() const { return isInvisible_; }
  Fixed Duration() const override { return LevelComponent::GetValueForLevel(Stored().sduration(), Level()); }
  bool ShouldBeHidden() const override { return false; }

  void SetOwner(Entity* owner) override;
  void Update() override;
  void Dispose() override;

 private:
  void OnImpact(IDamageDealer*, const ImpactData&) override { elapsedTime_ = 0; }
  void CopyRuntime(const InvisiblityComponent& from) override { isInvisible_ = from.isInvisible_; }

  Entity* unit_ = nullptr;  // kept after removal, for Dispose
  Fixed elapsedTime_ = 999;
  bool isInvisible_ = true;
};

}  // namespace game
