#pragma once

#include "client/player/units/player_army.h"
#include "client/toolkit/displays/object_selector.h"

namespace game {

/// A row of the player's armies, of which one is chosen.
///
///     ArmySelector:
///       elementTemplate: army_tab.yaml    # has a Toggle, and a display of an army on its root
///       setSelectionAsActiveArmy: true
///       preselectActiveArmy: true
///       preselectNonEmptyArmy: false      # in place of an empty army, it starts with the fullest
class ArmySelector final : public ObjectSelector<Shared<PlayerArmy>> {
 public:
  void Describe(Fields& fields) override;
  /// Shows the armies of the player, now and whenever they change.
  void FollowPlayer();

  WiredEvent<const Shared<PlayerArmy>&> ArmySelected;
  /// After `ArmySelected`, except for the first selection.
  WiredEvent<const Shared<PlayerArmy>&> ArmyChanged;

 private:
  void OnCreated() override { SelectionChanged.Subscribe<&ArmySelector::OnSelectionChanged>(this); }
  Shared<PlayerArmy> GetDefaultSelection() const override;
  void OnSelectionChanged();
  void ShowPlayerArmies();

  bool setSelectionAsActiveArmy_ = true;
  bool preselectActiveArmy_ = true;
  bool preselectNonEmptyArmy_ = false;
  bool firstArmySet_ = false;
};

/// Writes an army's name into the `Label` beside it. For an army without a name, the `DynamicLocalize` there gets its
/// number as {NUM}.
///
///     ArmyNameDisplay: {}
class ArmyNameDisplay final : public BaseObjectDisplay<Shared<PlayerArmy>> {
 public:
  /// Its place among the player's armies, from 1. It is 0 for any other army.
  static int GetArmyNumber(const PlayerArmy* army);

 private:
  void OnDataChanged() override;
};

}  // namespace game
