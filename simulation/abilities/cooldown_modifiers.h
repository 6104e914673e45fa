// What shortens the deploy cooldown of a player.
#pragma once

#include "schemas/abilities.pb.h"
#include "simulation/entities/component.h"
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

/// A building that helps the player who owns it, from some time after it appears until it is gone. It stays with that
/// player even if it changes sides.
class SingularityPylonComponent final : public ComponentOf<SingularityPylonComponent, core::SingularityPylonComponent>,
                                        public DepartureObserver<SingularityPylonComponent>,
                                        public ICooldownModifier,
                                        public IRecordable {
 public:
  /// The part that it takes away, less than 1.
  Fixed CooldownMultiplier() const;
  Fixed ActivationTime() const;

  void Check(DataCheck* check) const override;
  void Update() override;
  void SetOwner(Entity* owner) override;
  void Dispose() override;

  Fixed AddModifier(Fixed cooldown) const override { return cooldown * (1 - CooldownMultiplier()); }
  Fixed RemoveModifier(Fixed cooldown) const override { return cooldown / (1 - CooldownMultiplier()); }

 private:
  void AddCooldownModifier();
  void OnDeparture() override;

  bool isRecorded_ = false;
  PlayerFaction* player_ = nullptr;
};

}  // namespace game
