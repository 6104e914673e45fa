// Modifiers that shorten a player's deploy cooldown.
#pragma once

#include "schemas/abilities.pb.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"
#include "simulation/match/departure_observer.h"
#include "simulation/match/recordable.h"

namespace game {

class StaticCooldownMultiplier final : public ICooldownModifier {
 public:
  explicit StaticCooldownMultiplier(Fixed multiplier) : multiplier_(multiplier) {}

  Fixed AddModifier(Fixed cooldown) const override { return cooldown * multiplier_; }
  Fixed RemoveModifier(Fixed cooldown) const override { return cooldown / multiplier_; }

 private:
  Fixed multiplier_;
};

/// A building that shortens its player's unit cooldown, from ActivationTime after it spawns until it leaves the match.
/// The bonus stays with that player even if the building changes faction.
class SingularityPylonComponent final : public ComponentOf<SingularityPylonComponent, core::SingularityPylonComponent>,
                                        public DepartureObserver<SingularityPylonComponent>,
                                        public IComponentDescription,
                                        public ICooldownModifier,
                                        public IRecordable {
 public:
  struct ComponentStats {
    enum : int32_t { CooldownReduction = 1, ActivationTime = 2 };
  };

  /// The fraction of the cooldown that is removed. Less than 1.
  Fixed CooldownMultiplier() const;
  Fixed ActivationTime() const;

  void Check(DataCheck* check) const override;
  void Update() override;
  void SetOwner(Entity* owner) override;
  void Dispose() override;
  void Describe(DescriptionWriter* writer) const override;

  Fixed AddModifier(Fixed cooldown) const override { return cooldown * (1 - CooldownMultiplier()); }
  Fixed RemoveModifier(Fixed cooldown) const override { return cooldown / (1 - CooldownMultiplier()); }

 private:
  void AddCooldownModifier();
  void OnDeparture() override;

  bool isRecorded_ = false;
  PlayerFaction* player_ = nullptr;
};

}  // namespace game
