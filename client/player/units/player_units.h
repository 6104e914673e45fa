#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/player/data/player_account.h"

namespace game {

class Entity;

/// The player's units and armies.
class PlayerUnits {
 public:
  explicit PlayerUnits(PlayerAccount* account);

  Signal<const LocalPlayerData::UnitList&> UnitsUpdated;   // with the units of one message
  Signal<const LocalPlayerData::UnitList&> UnitsUpgraded;  // after it, with those whose requested upgrade has arrived
  Signal<> UpgradeAnswered;                                // whether or not it brought a new level
  Signal<const std::string&> ActiveArmyChanged;            // with the previous id
  Signal<> ArmiesUpdated;                                  // by the server, which may have replaced some of them

  std::shared_ptr<PlayerArmy> ActiveArmy() const { return account_->Data().ActiveArmy(); }
  void SetActiveArmy(const PlayerArmy* army) { SetActiveArmyID(army ? army->Id() : ""); }
  void SetActiveArmyID(std::string id);
  /// Its units at the levels that the player has.
  core::PlayableArmy MakePlayableArmy(const Army& army) const;
  /// Sends the armies that were changed.
  void SaveDirtyArmies();
  /// Whether the server has all armies as they are here. It refuses a win with any other.
  bool AreArmiesSaved() const;

  void MarkUnitUsed(const std::string& unitID) { MarkUnitsUsed({unitID}); }
  void SetUnitReadLoreChapters(const dtos::inventory::Unit* unit, int32_t readChapters);
  /// Asks for the next level or rank of a unit that the player owns. Does nothing while an upgrade is unanswered: the
  /// next one depends on what that leaves.
  void UpgradeUnit(const Entity* unitEntity);
  /// Don't build a match meanwhile. The server compares its armies with the levels that the upgrade brings.
  bool IsUpgrading() const { return upgrade_.IsUnanswered(); }
  /// The number on the menu's badge.
  int32_t GetUnitsOfInterestCount() const;

 protected:
  void OnUnits(const dtos::inventory::Units& units);
  void OnArmies(const dtos::inventory::Armies& armies);

 private:
  void MarkUnitsUsed(const std::vector<std::string>& unitIds);

  PlayerAccount* account_;
  ServerRequest upgrade_;
  Shared<dtos::inventory::Unit> beforeUpgrade_;  // null once the new level has arrived
};

}  // namespace game
