// Small displays of a whole army, for screens that have an `ArmySelector` or a `CompoundArmyDisplay`.
#pragma once

#include <utility>

#include "client/player/units/player_army.h"
#include "client/units/unit_portrait.h"

namespace game {

class ArmySelector;

/// Raises an event when the last empty slot of its army is filled, and when one becomes empty again.
class ArmyFillEvents : public BaseObjectDisplay<Shared<PlayerArmy>> {
 public:
  WiredEvent<> Filled;
  WiredEvent<> NoLongerFilled;

 protected:
  void DescribeEvents(Fields& fields, const char* filled, const char* noLongerFilled);
  bool IsFilled() const { return data_ && data_->IsComplete(); }

 private:
  void OnDataChanged() override;
  void OnFrame() override;

  bool ignoreChangeOfArmy_ = false;
  bool previousState_ = false;
  int32_t previousUnitCount_ = -1;
};

///     ArmyCompleteEvents: {ignoreChangeOfArmy: true, armyComplete: [...], armyIncomplete: [...]}
class ArmyCompleteEvents final : public ArmyFillEvents {
 public:
  void Describe(Fields& fields) override { DescribeEvents(fields, "armyComplete", "armyIncomplete"); }
  bool IsComplete() const { return IsFilled(); }
};

/// The units of the army that is chosen in a selector. For another army of that size, the elements stay, and those with
/// an `AnimatedScaleUpdater` turn over one after the other.
///
///     SelectedArmyUnitsDisplay:
///       elementTemplate: kit/unit_portrait.yaml
///       armySelector: Armies
///       emptyArmyText: Empty
///       visiblePortraitElements: [Image, Level]
class SelectedArmyUnitsDisplay final : public BaseObjectCollectionDisplay<Shared<Entity>, UnitPortrait> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;
  void OnRebuilt() override;
  void ShowSelectedArmy();

  Ref<ArmySelector> armySelector_;
  Ref<SceneObject> emptyArmyText_;
  UnitPortrait::Elements visiblePortraitElements_;
};

}  // namespace game
