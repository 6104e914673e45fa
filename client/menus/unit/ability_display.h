#pragma once

#include "client/units/upgradeable_unit_display.h"

namespace game {

class DynamicLocalize;
class PowerDisplay;

/// What a hero can do. Other units have neither part.
///
///     AbilityDisplay:
///       activePowerDisplay: Power        # a tooltip below it tells the power's numbers
///       abilityUnlockText: Unlock        # says when the hero gets the first power
///       passivePowerDisplay: Passive
///       description: Description         # takes the place of a passive power
class AbilityDisplay final : public UpgradeableUnitDisplay {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;
  void ShowActivePower();
  void ShowPassivePower();

  Ref<PowerDisplay> activePowerDisplay_;
  Ref<DynamicLocalize> abilityUnlockText_;
  Ref<PowerDisplay> passivePowerDisplay_;
  Ref<SceneObject> description_;
};

}  // namespace game
