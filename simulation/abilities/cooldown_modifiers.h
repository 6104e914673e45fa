// What shortens the deploy cooldown of a player.
#pragma once

#include "schemas/abilities.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/capabilities.h"

namespace game {

class StaticCooldownMultiplier final : public ICooldownModifier {
 public:
  explicit StaticCooldownMultiplier(Fixed multiplier) : multiplier_(multiplier) {}

  Fixed AddModifier(Fixed cooldown) const override { return cooldown * multiplier_; }
  Fixed RemoveModifier(Fixed cooldown) const override { return cooldown / multiplier_; }

 private:
  Fixed multiplier_;
};

/// A building that helps the player who owns it.
class SingularityPylonComponent final : public ComponentOf<SingularityPylonComponent, core::SingularityPylonComponent>,
                                        public ICooldownModifier {
 public:
  /// The part that it takes away, less than 1.
  Fixed CooldownMultiplier() const;
  Fixed ActivationTime() const;

  void Check(DataCheck* check) const override;

  Fixed AddModifier(Fixed cooldown) const override { return cooldown * (1 - CooldownMultiplier()); }
  Fixed RemoveModifier(Fixed cooldown) const override { return cooldown / (1 - CooldownMultiplier()); }
};

}  // namespace game
