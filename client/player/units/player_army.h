#pragma once

#include <deque>
#include <string>

#include "engine/core/relay.h"
#include "protocol/armies.h"

namespace game {

/// An army of the local player, which may hold the units that the player owns. Screens change its slots, and then call
/// `PlayerDataService::SaveDirtyArmies`.
class PlayerArmy final : public Army {
 public:
  explicit PlayerArmy(dtos::inventory::Army stored);

  const std::string& Id() const { return Stored().id(); }
  /// The `UnitEquipped` of a slot, for subscribers that can be destroyed.
  Signal<>& UnitEquipped(size_t slotIndex) { return unitEquipped_.at(slotIndex); }

 private:
  std::deque<Relay<>> unitEquipped_;
};

}  // namespace game
